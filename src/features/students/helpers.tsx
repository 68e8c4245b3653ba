import styles from './avatar.module.css'

/** Statuses are typed by people: "Non_Aktif" and "non aktif" are one. */
export const statusKey = (status: string): string => status.trim().toLowerCase().replace(/[_ ]/g, '-')

const colours: Readonly<Record<string, string>> = {
  aktif: 'var(--brand-deep)',
  'non-aktif': 'var(--text-secondary)',
  nonaktif: 'var(--text-secondary)',
  boyong: '#D97706',
  pindah: '#2563EB',
  lulus: '#0D9488',
}

export const statusColor = (status: string): string => colours[statusKey(status)] ?? 'var(--brand)'

/** Of the first two words, or the first two letters of a single one. */
export function santriInitials(name: string): string {
  const words = name.split(/\s+/).filter(Boolean)
  const [first = '?', second] = words
  const letters = second ? [...first].slice(0, 1).concat([...second].slice(0, 1)) : [...first].slice(0, 2)
  return letters.join('').toUpperCase()
}

/** Fills its box. The caller makes it round. */
export function initialsAvatar(initials: string, size: number) {
  const fontSize = size <= 40 ? 13 : size / 3.4
  return (
    <span className={styles.initials} style={{ fontSize }} aria-hidden>
      {initials}
    </span>
  )
}
