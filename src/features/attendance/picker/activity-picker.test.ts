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
