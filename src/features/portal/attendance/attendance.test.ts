import { expect, test } from 'vitest'
import { scanTimeText } from '@/core/portal'
import {
  type AttendanceFilter,
  filterStudentAttendanceLogs,
  noFilter,
  studentAttendanceLogs,
  summarizeStudentAttendance,
} from './attendance'

const now = new Date('2026-03-03T09:00:00+07:00')

test.each([
  ['2026-03-02T23:45:00Z', '06:45'],
  ['06:45:10', '06:45'],
  ['2026-03-03 06:45:10', '06:45'],
  ['T 06:45', '06:45'],
  ['', ''],
  [null, ''],
  ['pagi', ''],
])('a scan at %j shows "%s"', (value, clock) => {
  expect(scanTimeText(value)).toBe(clock)
})

const data = {
  absensi: {
    ringkasan: { total: '120', hadir: 100.9, persentase: 'baik' },
    logs: [
      { tanggal: '2026-03-03', nama_kegiatan: 'Shalat Subuh', status: ' HADIR ', jam_mulai: '04:30:00' },
      { tanggal: '2026-03-01', nama_kegiatan: 'Madrasah', kategori: 'Subuh', status: 'Terlambat' },
      { tanggal: '2026-02-20', nama_kegiatan: 'Madrasah', status: 'Alpa' },
      { tanggal: '', nama_kegiatan: 'Madrasah', status: 'Dispensasi' },
      'no record',
    ],
  },
}
const logs = studentAttendanceLogs(data)

test('an activity begins at a time without seconds', () => {
  expect(logs.map(({ jamMulai }) => jamMulai)).toEqual(['04:30', '', '', ''])
})

test.each<[Partial<AttendanceFilter>, number[]]>([
  [{}, [0, 1, 2, 3]],
  [{ status: 'Hadir' }, [0]],
  [{ search: ' SUBUH ' }, [0, 1]],
  [{ periode: 'tujuhHari' }, [0, 1]],
  [{ periode: 'bulanIni', search: 'madrasah' }, [1]],
])('%j finds the records %j', (filter, found) => {
  expect(filterStudentAttendanceLogs(logs, filter, now)).toEqual(found.map(index => logs[index]))
})

test('the figures are the school’s own, but a period or a search counts the records that it finds', () => {
  const summaryOf = (filter: Partial<AttendanceFilter>, of = data) => {
    const matching = filterStudentAttendanceLogs(studentAttendanceLogs(of), filter, now)
    return summarizeStudentAttendance(of, matching, { ...noFilter, ...filter })
  }
  const none = { terlambat: 0, izin: 0, sakit: 0, alpa: 0 }
  expect(summaryOf({})).toEqual({ ...none, total: 120, hadir: 100, persentase: 100 })
  expect(summaryOf({ search: 'a' })).toMatchObject({
    total: 4,
    hadir: 1,
    terlambat: 1,
    alpa: 1,
    persentase: 50,
  })
  expect(summaryOf({ periode: 'hariIni', search: 'madrasah' })).toMatchObject({ total: 0, persentase: 100 })
  expect(summaryOf({}, { absensi: { logs: data.absensi.logs } } as typeof data)).toMatchObject({ total: 4 })
})
