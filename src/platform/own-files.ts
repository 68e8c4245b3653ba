const patience = 30_000

/** The address of one of the application's own files, whatever page is shown. */
export function ownFile(path: string): string {
  return new URL(path, new URL(import.meta.env.BASE_URL, location.origin)).href
}

/** The registration, asked from the page or from the service worker itself; waits for the first installation. */
export async function activeRegistration(): Promise<ServiceWorkerRegistration | null> {
  const known = await currentRegistration()
  if (known?.active || !globalThis.navigator?.serviceWorker) return known
  // `ready` never settles where no worker gets installed.
  const givenUp = new Promise<null>(resolve => setTimeout(resolve, patience, null))
  return Promise.race([navigator.serviceWorker.ready, givenUp])
}

/** Answers at once, perhaps before the worker runs. */
export async function currentRegistration(): Promise<ServiceWorkerRegistration | null> {
  const { registration } = globalThis as { registration?: ServiceWorkerRegistration }
  return registration ?? (await globalThis.navigator?.serviceWorker?.getRegistration()) ?? null
}
