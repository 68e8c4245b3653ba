import { formatWib } from '@/core/time'
import type { Notification } from './data/notifications'
import { type Fields, textOf } from './fields'
import type { TableName } from './records'
import type { School } from './school'

type Letter = Pick<Notification, 'type' | 'title' | 'body'> & Partial<Pick<Notification, 'data'>>

/** Sends a notification, which arrives with the person's next synchronisation. */
export function tell({ notifications, now }: School, userId: string, { data = null, ...letter }: Letter) {
  notifications.push({
    id: `notifikasi-${notifications.length + 1}`,
    userId,
    ...letter,
    data,
    isRead: false,
    sentAt: now().toISOString(),
    changedAt: now(),
  })
}

/** Stores what a device has recorded, and tells the student's family. False when the record can't be taken. */
export function record(school: School, table: TableName, item: Fields): boolean {
  const before = school.records[table].get(textOf(item.id))
  if (!school.records[table].put(item)) return false
  const student = school.studentById(textOf(item.studentId))
  const letter = student && letterAbout(table, student.name, item, before)
  if (letter)
    for (const { id, students } of school.accounts)
      if (students.includes(student.id)) tell(school, id, letter)
  return true
}

/** Titles begin with the student's name, by which the app opens the right child of a family. */
function letterAbout(table: TableName, name: string, item: Fields, before?: Fields): Letter | null {
  const at = (time: unknown) => formatWib(new Date(String(time)), 'd MMMM, HH:mm')
  const { exitTime, actualReturnTime } = item
  if (table === 'exitPermits' && actualReturnTime && !before?.actualReturnTime)
    return {
      type: 'EXIT_PERMIT',
      title: `${name} Kembali`,
      body: `${name} telah kembali ke pondok (${at(actualReturnTime)}).`,
    }
  if (before) return null
  if (table === 'exitPermits')
    return {
      type: 'EXIT_PERMIT',
      title: `${name} Izin Keluar`,
      body: `${name} keluar dari pondok (${at(exitTime)}): ${textOf(item.reason)}`,
    }
  if (table === 'violations')
    return {
      type: 'pelanggaran',
      title: `${name}: Catatan Pelanggaran`,
      body: `${textOf(item.ruleName)} (${at(item.timestamp)}).`,
      data: { route: '/riwayat_pelanggaran' },
    }
  return null
}
