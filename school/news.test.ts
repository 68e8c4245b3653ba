import { afterEach, expect, test, vi } from 'vitest'
import { createSchool } from './index'
import { visitor } from './testing'

const now = new Date('2026-03-04T03:00:00Z')

type Ask = Awaited<ReturnType<typeof visitor>>

async function people<const Names extends string[]>(...names: Names) {
  const { app } = createSchool({ now, students: 60 })
  const asks = await Promise.all(names.map(name => visitor(app, name)))
  return asks as { [Name in keyof Names]: Ask }
}

async function newsOf(ask: Ask): Promise<string[]> {
  const { data } = (await ask('GET', '/sync/download')).body
  return data.notifications.map(({ title }: { title: string }) => title)
}

afterEach(() => vi.useRealTimers())

test('a family hears of an exit, the return and a violation, each once', async () => {
  const [guard, father, stranger] = await people('satpam', 'wali', 'rangkap')
  const before = await newsOf(father)
  const exit = { id: 'keluar-1', userId: 'user-satpam', studentId: 'siswa-2', reason: 'Periksa gigi' }
  const left = { ...exit, exitTime: now.toISOString(), actualReturnTime: null }
  const violation = { ...exit, id: 'langgar-1', ruleName: 'Merokok', timestamp: now.toISOString() }
  await guard('POST', '/sync/upload', { exitPermits: [left, left], violations: [violation] })
  await guard('PATCH', '/exit-permits/keluar-1/returned', {})
  await guard('POST', '/sync/upload', { exitPermits: [left], violations: [violation] })
  expect((await newsOf(father)).slice(before.length)).toEqual([
    'Aisyah Putri Izin Keluar',
    'Aisyah Putri: Catatan Pelanggaran',
    'Aisyah Putri Kembali',
  ])
  expect(await newsOf(stranger)).toEqual([])
})

test('guards are told of swaps, and a leave request is answered after a while', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const [slamet, joko] = await people('satpam', 'satpam2')
  expect((await joko('PATCH', '/schedules/swap-requests/tukar-1', { status: 'APPROVED' })).status).toBe(204)
  expect(await newsOf(slamet)).toContain('Tukar Shift Disetujui')

  const [next, promised] = (await slamet('GET', '/schedules/upcoming')).body
  const [wanted] = (await slamet('GET', '/schedules/swap-options')).body
  const reason = 'Sakit'
  await slamet('POST', '/schedules/swap-requests', {
    requestingScheduleId: promised.id,
    targetScheduleId: wanted.id,
    targetUserId: wanted.userId,
    reason,
  })
  for (const { id } of [next, promised]) await slamet('POST', '/leave-requests', { scheduleId: id, reason })
  await vi.advanceTimersByTimeAsync(5 * 60_000)
  const leaves = (await slamet('GET', '/leave-requests')).body.data
  expect(leaves.map(({ status }: { status: string }) => status)).toEqual(['REJECTED', 'APPROVED'])
  expect((await newsOf(slamet)).slice(-2)).toEqual(['Izin Disetujui', 'Izin Ditolak'])
  const days = (await slamet('GET', '/sync/download')).body.data.schedules
  expect(days.find(({ id }: { id: string }) => id === next.id).status).toBe('libur')
})

test('a withdrawn student leaves the register and the room at once, and gets both back', async () => {
  const [chair, teacher] = await people('ketua', 'guru')
  const ahmad = async () => {
    const { students } = (await teacher('GET', '/sync/download')).body.data
    return students.find(({ id }: { id: string }) => id === 'siswa-1')
  }
  const { status, kamar } = await ahmad()
  expect(status).toBe('aktif')
  await chair('POST', '/boyong', { siswaId: 'siswa-1', alasan: 'Pindah sekolah' })
  expect(await ahmad()).toMatchObject({ status: 'boyong', kamar: '' })
  const [request] = (await chair('GET', '/boyong')).body
  await chair('POST', `/boyong/${request.id}/batalkan`, { alasan: 'Salah santri' })
  expect(await ahmad()).toMatchObject({ status: 'aktif', kamar })
})

test('a duty counts during its own hours, and a period until it is ended', async () => {
  const [staff] = await people('pengurus')
  const state = async (id: string) => (await staff('GET', `/profil-santri/${id}`)).body.data.statusSaatIni
  const day = { tanggalBerangkat: '2026-03-04', tanggalKembali: '2026-03-04', jenisTugas: 'Lomba' }
  const send = (siswaId: string, jamBerangkat: string, jamKembali: string) =>
    staff('POST', '/absensi/udzur/tugas', { ...day, siswaId, jamBerangkat, jamKembali })
  await send('siswa-1', '06:30', '09:30')
  await send('siswa-2', '08:00', '11:00')
  await send('siswa-3', '13:00', '15:00')
  const isOnDuty = await Promise.all(['siswa-1', 'siswa-2', 'siswa-3'].map(state))
  expect(isOnDuty.map(({ tugas }) => tugas.aktif)).toEqual([false, true, false])

  expect((await state('siswa-2')).sedangHaid).toBe(false)
  const haid = {
    siswaId: 'siswa-2',
    tanggalMulai: '2026-03-04',
    tanggalSelesai: '2026-03-10',
    catatan: 'Awal',
  }
  const { id } = (await staff('POST', '/absensi/udzur/haid', haid)).body.data
  expect((await state('siswa-2')).sedangHaid).toBe(true)
  await staff('PATCH', `/absensi/udzur/haid/${id}`, { selesaiDini: true })
  expect((await state('siswa-2')).sedangHaid).toBe(false)
})
