/** A promise that the test settles. `Promise.withResolvers` is missing in Node 20. */
export function deferred<T = unknown>() {
  let resolve = (_value: T) => {}
  const promise = new Promise<T>(settle => {
    resolve = settle
  })
  return { promise, resolve }
}
