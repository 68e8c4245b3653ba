import type { KeyboardEvent } from 'react'

/**
 * For forms where choices with a default follow what is typed: Enter after the first words would save them all unseen.
 * On a phone the key closes the keyboard. Elsewhere the focus stays, or what is typed next would get lost.
 */
export function enterSavesNothing(event: KeyboardEvent): void {
  if (event.key !== 'Enter' || !(event.target instanceof HTMLInputElement)) return
  event.preventDefault()
  if (matchMedia('(pointer: coarse)').matches) event.target.blur()
}
