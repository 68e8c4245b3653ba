import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { parseSantriProfileRecord } from '@/core/student-profile'
import { renderInApp } from '../testing'
import { SantriProfileScreen } from '.'

const open = (data: object) => {
  const profile = parseSantriProfileRecord({ id: '1', nama: 'Aisyah Putri', statusSaatIni: {}, ...data })
  return renderInApp(<SantriProfileScreen profile={profile} />)
}
const statuses = () => page.getByRole('list', { name: 'Status saat ini' }).getByRole('listitem')
const section = (name: string) => page.getByRole('region', { name })

test('everything that keeps a student away stands in its order, and every guardian can be called', async () => {
  await open({
    status: 'Aktif',
    wali: [{ nama: 'Hasan', telepon: '0812', hubungan: 'Paman' }, {}],
    pelanggaran: [{ nama: 'Terlambat' }],
    prestasi: [{ nama: 'Lari', tingkat: 'Kabupaten' }],
    statusSaatIni: {
      izinKeluar: { aktif: true, kembaliPada: '16:00' },
      izinPulang: { aktif: true },
      sakit: { aktif: true, sampai: 'besok' },
      sedangHaid: true,
      tugas: { aktif: true, nama: 'Pramuka' },
    },
  })
  const shown = statuses().elements()
  expect(shown.map(each => each.textContent)).toEqual([
    'Izin keluarSedang keluar, kembali 16:00',
    'Izin pulangSedang pulang, kembali -',
    'SakitSedang sakit, sampai besok',
    'Sedang haid',
    'Tugas pesantrenPramuka',
  ])
  await expect.element(section('Biodata')).toHaveTextContent('Wali (Paman)Hasan · 0812Wali (-)- · -')
  await expect.element(section('Pelanggaran (1)')).toHaveTextContent('Terlambat- · -0 poin')
  await expect.element(section('Prestasi (1)')).toHaveTextContent('Lari- · -Kabupaten · juara -')
})

test('a moment is shown by the clock of the school, and a day without a time', async () => {
  await open({
    pelanggaran: [{ nama: 'Terlambat', tanggal: '2026-03-05', statusSanksi: 'belum' }],
    statusSaatIni: {
      izinKeluar: { aktif: true, kembaliPada: '2026-12-30T15:49:41.819Z' },
      izinPulang: { aktif: true, kembaliPada: '2026-03-05 16:00' },
    },
  })
  await expect.element(statuses().first()).toHaveTextContent('kembali 30 Des 2026, 22:49 WIB')
  await expect.element(statuses().last()).toHaveTextContent('kembali 5 Mar 2026, 16:00 WIB')
  await expect.element(section('Pelanggaran (1)')).toHaveTextContent('5 Mar 2026 · belum')
})

test('a student with no special status is shown as such', async () => {
  await open({})
  await expect.element(statuses()).toHaveTextContent('Tidak ada status aktif')
  await expect.element(section('Pelanggaran (0)')).toHaveTextContent('Tidak ada pelanggaran')
  await expect.element(section('Prestasi (0)')).toHaveTextContent('Tidak ada prestasi')
  await expect.element(page.getByText('NIS -')).toBeVisible()
})
