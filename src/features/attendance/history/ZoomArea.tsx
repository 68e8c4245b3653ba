import { type PointerEvent, type ReactNode, useRef, useState } from 'react'
import { type Place, type View, wholeView, zoomView } from './zoom'
import styles from './zoom.module.css'

/** Two fingers, the wheel or a double tap enlarge the content, and one finger moves it. */
export function ZoomArea({ children }: { children: ReactNode }) {
  const [view, setView] = useState<View>(wholeView)
  const fingers = useRef(new Map<number, Place>())

  const zoom = (frame: Element, factor: number, at: Place, moved?: Place) => {
    const { left, top, width, height } = frame.getBoundingClientRect()
    const about = { x: at.x - left - width / 2, y: at.y - top - height / 2 }
    setView(now => zoomView(now, factor, about, { width, height }, moved))
  }

  const follow = (event: PointerEvent) => {
    const before = fingers.current.get(event.pointerId)
    if (!before) return
    const now = placeOf(event)
    fingers.current.set(event.pointerId, now)
    const other = [...fingers.current].find(([id]) => id !== event.pointerId)?.[1]
    if (other) {
      zoom(event.currentTarget, distance(now, other) / Math.max(distance(before, other), 1), other)
    } else {
      zoom(event.currentTarget, 1, now, { x: now.x - before.x, y: now.y - before.y })
    }
  }
  const letGo = (event: PointerEvent) => fingers.current.delete(event.pointerId)

  return (
    <div
      className={styles.area}
      onPointerDown={event => {
        event.currentTarget.setPointerCapture(event.pointerId)
        fingers.current.set(event.pointerId, placeOf(event))
      }}
      onPointerMove={follow}
      onPointerUp={letGo}
      onPointerCancel={letGo}
      onWheel={event => zoom(event.currentTarget, Math.exp(-event.deltaY / 400), placeOf(event))}
      onDoubleClick={event => zoom(event.currentTarget, view.scale > 1 ? 0 : 2.5, placeOf(event))}
    >
      <div style={{ transform: `translate(${view.x}px, ${view.y}px) scale(${view.scale})` }}>{children}</div>
    </div>
  )
}

const placeOf = ({ clientX, clientY }: { clientX: number; clientY: number }) => ({ x: clientX, y: clientY })
const distance = (a: Place, b: Place) => Math.hypot(a.x - b.x, a.y - b.y)
