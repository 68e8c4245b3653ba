/** How the school's groups are called: "PUTRA" is the boys' side. */
export const groupLabel = (group: string) => (group === 'PUTRA' ? 'Putra' : 'Putri')

/** "05:12:30" as people read it. */
export const startLabel = (start: string) => start.slice(0, 5)

/** What the small chip says; nothing when there is nothing to say or to do. */
export function prayerChipText(
  groups: ReadonlyMap<string, string | null>,
  sessionClosed: boolean,
): string | null {
  const started = [...groups].flatMap(([group, start]) => (start ? [{ group, start }] : []))
  const [first] = started
  if (groups.size === 0 || (sessionClosed && !first)) return null
  if (!first) return 'Shalat dimulai'
  if (groups.size === 1) return `Mulai ${startLabel(first.start)}`
  return started.map(({ group, start }) => `${groupLabel(group)} ${startLabel(start)}`).join('\n')
}
