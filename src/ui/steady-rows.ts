import { type RefObject, useLayoutEffect, useRef } from 'react'

/** Longer than the pause between the two taps of somebody who taps twice. */
const REST_MS = 350

/**
 * The `ref` of a list in which a button acts at once, without a question. A row that is new, has moved or has other
 * buttons than before takes no taps for a moment: the finger may be on its way to what stood there until now. The
 * keyboard and screen readers choose a button by its name, so for them nothing changes.
 */
export function useSteadyRows<E extends HTMLElement>(): RefObject<E | null> {
  const list = useRef<E>(null)
  // The display still shows what was there before this change. An earlier measure would take scrolling for a move.
  const before = rowsIn(list.current)
  useLayoutEffect(() => {
    for (const [row, look] of rowsIn(list.current)) {
      if (look !== before.get(row)) rest(row)
    }
  })
  return list
}

/** The mark tells the journeys to wait. An animation goes on also where they have stopped the clock. */
function rest(row: Element): void {
  row.setAttribute('data-resting', '')
  row.animate({ pointerEvents: ['none', 'none'] }, REST_MS).onfinish = () => {
    if (row.getAnimations().length === 0) row.removeAttribute('data-resting')
  }
}

/**
 * Where each row stands on the display, and how many buttons it has. Those out of sight are left out: a cheap phone
 * stutters when hundreds of rows rest at once.
 */
const rowsIn = (list: Element | null) =>
  new Map(
    Array.from(list?.children ?? []).flatMap(row => {
      const { x, y, bottom } = row.getBoundingClientRect()
      const isInSight = bottom > 0 && y < innerHeight
      return isInSight ? [[row, `${x} ${y} ${row.querySelectorAll('button').length}`]] : []
    }),
  )
