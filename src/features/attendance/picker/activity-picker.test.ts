import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { openTablet } from '@/core/dashboard/testing'
import { KegiatanAbsensiModel } from '@/core/database'
import { activityPickerProvider } from './activity-picker'

const subuh = () =>
  KegiatanAbsensiModel.create({
    ...{ serverId: 'K1', namaKegiatan: 'Shalat Subuh', jamMulai: '04:30', jamSelesai: '05:30' },
    ...{ kategori: 'SHALAT', batasTerlambat: 15, updatedAt: new Date() },
  })

test('activities show as soon as they arrive; a refresh without the school keeps them and says so', async () => {
  const tablet = await openTablet()
  const picker = () => tablet.container.get(activityPickerProvider)
  tablet.container.sub(activityPickerProvider, () => {})
  await vi.waitFor(() => expect(picker()).toMatchObject({ isLoading: false, kegiatan: [] }))
  await tablet.db.database.kegiatanAbsensiCollection.put(subuh())
  await vi.waitFor(() => expect(picker().selectedKegiatan?.serverId).toBe('K1'))

  const refresh = () => tablet.container.get(activityPickerProvider.notifier).syncAndReloadKegiatan()
  tablet.sync.outcome = async () => false
  await refresh()
  expect(picker()).toMatchObject({ isLoading: false, failure: true, kegiatan: [{ serverId: 'K1' }] })
  tablet.sync.outcome = async () => {
    tablet.sync.tell({ lastFullSyncAt: new Date() })
    return false
  }
  await refresh()
  expect(picker().failure).toBe(false)
  tablet.container.dispose()
})

test('a picker that stays open marks the next activity when it begins, unless somebody has chosen', async () => {
  vi.useFakeTimers({
    now: new Date('2026-03-03T05:00+07:00'),
    toFake: ['Date', 'setInterval', 'clearInterval'],
  })
  const passHours = (clock: string) => {
    vi.setSystemTime(new Date(`2026-03-03T${clock}+07:00`))
    vi.advanceTimersByTime(60_000)
  }
  const { picker } = openPicker([subuh, silat], [])
  await vi.waitFor(() => expect(picker.state).toMatchObject({ current: subuh, selectedKegiatan: subuh }))
  passHours('16:00')
  expect(picker.state).toMatchObject({ current: silat, selectedKegiatan: silat })
  picker.select(silat as never)
  passHours('05:00')
  expect(picker.state).toMatchObject({ current: subuh, selectedKegiatan: silat })
  vi.useRealTimers()
})
