const colours: Readonly<Record<string, string>> = { aktif: '#286958', lulus: '#0D47A1' }

/** On a card the error colour follows the theme; the confirming sheet names its own. */
export function studentStatusColor(status: string, left = 'var(--error)'): string {
  const key = status.toLowerCase()
  return key === 'keluar' ? left : (colours[key] ?? '#9E9E9E')
}
