import { type ReactNode, useEffect, useRef } from 'react'
import { type Place, wholeView, zoomView } from './zoom'
import styles from './zoom.module.css'

/** Two fingers, the wheel or a double tap enlarge the content, and one finger moves it. */
export function ZoomArea({ children }: { children: ReactNode }) {
  const frame = useRef<HTMLDivElement>(null)
  const content = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const ended = new AbortController()
    if (frame.current && content.current) watchZoom(frame.current, content.current, ended.signal)
    return () => ended.abort()
  }, [])
  return (
    <div ref={frame} className={styles.area}>
      <div ref={content} className={styles.content}>
        {children}
      </div>
    </div>
  )
}

function watchZoom(frame: HTMLElement, content: HTMLElement, signal: AbortSignal): void {
  const fingers = new Map<number, Place>()
  let view = wholeView

  const zoom = (factor: number, at: Place, moved?: Place) => {
    const { left, top, width, height } = frame.getBoundingClientRect()
    const about = { x: at.x - left - width / 2, y: at.y - top - height / 2 }
    view = zoomView(view, factor, about, { width, height }, moved)
    content.style.transform = `translate(${view.x}px, ${view.y}px) scale(${view.scale})`
  }
  const follow = (event: PointerEvent) => {
    const before = fingers.get(event.pointerId)
    if (!before) return
    const now = placeOf(event)
    fingers.set(event.pointerId, now)
    const other = [...fingers].find(([id]) => id !== event.pointerId)?.[1]
    if (other) zoom(distance(now, other) / Math.max(distance(before, other), 1), other)
    else zoom(1, now, { x: now.x - before.x, y: now.y - before.y })
  }
  const letGo = (event: PointerEvent) => fingers.delete(event.pointerId)

  const heard = { signal, passive: false }
  frame.addEventListener(
    'pointerdown',
    event => {
      frame.setPointerCapture(event.pointerId)
      fingers.set(event.pointerId, placeOf(event))
    },
    heard,
  )
  frame.addEventListener('pointermove', follow, heard)
  frame.addEventListener('pointerup', letGo, heard)
  frame.addEventListener('pointercancel', letGo, heard)
  frame.addEventListener('dblclick', event => zoom(view.scale > 1 ? 0 : 2.5, placeOf(event)), heard)
  frame.addEventListener(
    'wheel',
    event => {
      // The browser would enlarge the whole page.
      event.preventDefault()
      zoom(Math.exp(-event.deltaY / 400), placeOf(event))
    },
    heard,
  )
}

const placeOf = ({ clientX, clientY }: MouseEvent): Place => ({ x: clientX, y: clientY })
const distance = (a: Place, b: Place) => Math.hypot(a.x - b.x, a.y - b.y)
