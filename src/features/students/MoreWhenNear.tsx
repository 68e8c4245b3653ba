import { useEffect, useEffectEvent, useRef } from 'react'

/** Stands at the end of a list and asks for more before the end is seen. */
export function MoreWhenNear({ onNear }: { onNear: () => void }) {
  const end = useRef<HTMLDivElement>(null)
  const near = useEffectEvent(onNear)
  useEffect(() => {
    const observer = new IntersectionObserver(([entry]) => entry?.isIntersecting && near(), {
      scrollMargin: '300px',
    })
    if (end.current) observer.observe(end.current)
    return () => observer.disconnect()
  }, [])
  return <div ref={end} style={{ height: 1 }} />
}
