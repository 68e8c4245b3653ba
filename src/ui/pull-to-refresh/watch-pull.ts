/** How far the finger travels, in points, before letting go refreshes. */
const ENOUGH = 110

/**
 * Reports a finger that pulls down at the upper end of the area. `touch-action` hands over only this gesture: the
 * browser does all other scrolling itself, which stays smooth while the page computes. The style sheet draws the pull
 * from `--pull`, which is 1 when the finger has moved far enough.
 */
export function watchPull(area: HTMLElement, pulled: () => void, signal: AbortSignal): void {
  let finger: number | null = null
  let from = 0
  let share = 0

  const show = (next: number) => {
    share = next
    area.style.setProperty('--pull', String(next))
    area.toggleAttribute('data-pulling', next > 0)
  }
  const noteEnd = () => area.toggleAttribute('data-at-top', area.scrollTop <= 0)
  const end = () => {
    finger = null
    show(0)
  }

  noteEnd()
  area.addEventListener('scroll', noteEnd, { passive: true, signal })
  area.addEventListener(
    'pointerdown',
    event => {
      if (event.pointerType !== 'touch' || !event.isPrimary || area.scrollTop > 0) return
      finger = event.pointerId
      from = event.clientY
    },
    { signal },
  )
  area.addEventListener(
    'pointermove',
    event => {
      if (event.pointerId !== finger) return
      // The element under the finger may be replaced, and the rest of the gesture would be lost with it.
      if (share === 0) area.setPointerCapture(finger)
      show(Math.min(Math.max((event.clientY - from) / ENOUGH, 0), 1.2))
    },
    { signal },
  )
  area.addEventListener(
    'pointerup',
    event => {
      if (event.pointerId !== finger) return
      const isEnough = share >= 1
      end()
      if (isEnough) pulled()
    },
    { signal },
  )
  area.addEventListener('pointercancel', end, { signal })
}
