import { type ComponentType, createElement, lazy } from 'react'

const failed = new Map<unknown, () => void>()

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
        failed.set(error, () => {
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

export const isFailedLoad = (error: unknown) => failed.has(error)

export function retryFailedLoads(): void {
  for (const again of failed.values()) again()
  failed.clear()
}
