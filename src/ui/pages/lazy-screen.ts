import { type ComponentType, createElement, lazy } from 'react'

const failed = new Set<() => void>()

/**
 * A screen whose code is loaded when it is first opened. React keeps a failed load for good, so the next try
 * needs a new one: see `retryFailedLoads`.
 */
export function lazyScreen<P extends object>(load: () => Promise<ComponentType<P>>): ComponentType<P> {
  const begin = () =>
    lazy(async () => {
      try {
        return { default: await load() }
      } catch (error) {
        failed.add(() => {
          current = begin()
        })
        throw error
      }
    })
  let current = begin()
  return function LazyScreen(props: P) {
    return createElement(current, props)
  }
}

export function retryFailedLoads(): void {
  for (const again of failed) again()
  failed.clear()
}
