const listeners = new WeakMap<Element, (isNear: boolean) => void>()
let observer: IntersectionObserver | undefined

/** Tells when an element comes within one screen of what is visible, and when it leaves. */
export function watchNearness(element: Element, changed: (isNear: boolean) => void): () => void {
  observer ??= new IntersectionObserver(tell, { rootMargin: '100% 0px', scrollMargin: '100% 0px' })
  const watching = observer
  listeners.set(element, changed)
  watching.observe(element)
  return () => watching.unobserve(element)
}

function tell(entries: IntersectionObserverEntry[]) {
  for (const { target, isIntersecting, boundingClientRect } of entries) {
    // On a page that another one covers nothing has a size: leave it as it is for the way back.
    if (boundingClientRect.width > 0) listeners.get(target)?.(isIntersecting)
  }
}
