import { type ReactNode, useEffect, useRef, useState } from 'react'
import { watchNearness } from './nearness'

/** Built at once, so that the first picture has no gaps. */
const FIRST_CARDS = 12
/** The height of a card that has not been built yet; the list corrects itself as it scrolls. */
const USUAL_HEIGHT = 120

interface LazyCardProps {
  index: number
  itemBuilder: (index: number) => ReactNode
}

/** Holds its card only near the visible part of the list; elsewhere it keeps the card's place. */
export function LazyCard({ index, itemBuilder }: LazyCardProps) {
  const cell = useRef<HTMLDivElement>(null)
  const [placeHeight, setPlaceHeight] = useState(index < FIRST_CARDS ? null : USUAL_HEIGHT)

  useEffect(() => {
    const element = cell.current
    if (!element) return
    return watchNearness(element, isNear => {
      const isInUse = element.contains(document.activeElement)
      setPlaceHeight(isNear || isInUse ? null : element.offsetHeight)
    })
  }, [])

  return (
    <div ref={cell} style={placeHeight === null ? undefined : { height: placeHeight }}>
      {placeHeight === null && itemBuilder(index)}
    </div>
  )
}
