import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { apiClientProvider } from '@/core/api/client'
import { createLocalDatabase, localDatabaseProvider } from '@/core/database'
import { useContainer } from '@/ui/state'
import { renderInApp } from '@/ui/testing'
import { AlpaRecap } from './alpa-recap'
import { AttendanceHistory } from './attendance-history'
import { HistoryTab } from './HistoryTab'

function Tab() {
  const container = useContainer()
  const [history] = useState(() => new AttendanceHistory(container, null))
  const [recap] = useState(() => new AlpaRecap(container))
  return <HistoryTab history={history} recap={recap} />
}

test.each([
  [999, 'Belum ada riwayat absensi'],
  [1000, 'Catatannya mungkin masih ada di server.'],
])('who is not among %i rows of the school reads "%s"', async (count, text) => {
  const database = createLocalDatabase(`test-${crypto.randomUUID()}`)
  await database.open()
  const rows = Array.from({ length: count }, (_, index) => ({
    id: `${index}`,
    nis: `${index}`,
    namaLengkap: `Santri ${index}`,
    namaKegiatan: 'Subuh',
    status: 'Hadir',
    tanggal: '2026-02-25',
    waktuScan: '04:40:00',
  }))
  await renderInApp(<Tab />, {
    overrides: [
      localDatabaseProvider.overrideWith(() => database),
      apiClientProvider.overrideWith(() => ({ apiGet: async () => rows }) as never),
    ],
  })
  await expect.element(page.getByText(`Semua ${count}`)).toBeVisible()
  await page.getByPlaceholder('Cari nama, NIS, atau kamar...').fill('Irfan')
  await expect.element(page.getByText(text)).toBeVisible()
  database.close()
})
