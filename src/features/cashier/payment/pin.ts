export const PIN_LENGTH = 6

/** The PIN after a key; a complete one stays as it is. */
export function pressPinKey(pin: string, key: string): string {
  if (pin.length === PIN_LENGTH) return pin
  if (key === 'C') return ''
  return key === 'backspace' ? pin.slice(0, -1) : pin + key
}
