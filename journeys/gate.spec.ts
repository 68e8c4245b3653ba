import type { Page } from '@playwright/test'
import { goOffline, isSynced, isTold, openMenu, patiently } from './everyday'
import { cameraOf, enrolAstronaut } from './face-camera'
import { expect, test } from './fixtures'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const card = (page: Page, student: string) =>
  page.getByRole('list', { name: 'Izin keluar' }).getByRole('listitem').filter({ hasText: student })

test('the guard lets a student out and takes him back in, and the gate has no network', async ({
  page,
  context,
  school,
  signIn,
}) => {
  const camera = await cameraOf(page)
  await signIn('satpam')
  await isSynced(page)
  // The face camera fetches the faces that other devices have enrolled since.
  await enrolAstronaut(school, 'siswa-1')
  await openMenu(page, /^Izin Keluar/)
  await expect(page.getByText('1 di Luar')).toBeVisible()

  // Whoever leaves the camera is back at the list.
  await page.getByRole('tab', { name: 'Catat Keluar' }).click()
  await expect(page.getByRole('heading', { name: 'Catat Izin Keluar' })).toBeVisible()
  await button(page, 'Kembali').click()
  await expect(page.getByRole('tab', { name: 'Riwayat & Aktif' })).toHaveAttribute('aria-selected', 'true')

  await page.getByRole('tab', { name: 'Catat Keluar' }).click()
  await camera.show({})
  const found = page.getByRole('dialog', { name: 'Konfirmasi Santri' })
  await expect(found).toContainText('Ahmad Fauzan', { timeout: 60_000 })
  await button(page, 'Pilih Santri Ini').click()
  await goOffline(page)
  await page.getByLabel('Alasan Keluar *').fill('Berobat')
  await page.clock.setSystemTime('2026-03-03T22:30:00+07:00')
  await button(page, '1 Jam').click()
  await button(page, '2 Jam').click()
  await expect(page.getByText('Pukul 23:59 WIB (Hari ini)')).toBeVisible()
  await button(page, 'IZINKAN SANTRI KELUAR').click()
  const ahmad = card(page, 'Ahmad Fauzan').first()
  await expect(ahmad).toContainText('DI LUAR')
  await expect(ahmad).toContainText('Est. Kembali: 03 Mar 2026, 23:59')
  await expect(page.getByText('2 di Luar')).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Izin Keluar', level: 1 })).toBeFocused()

  // The same student cannot go out twice.
  await page.getByRole('tab', { name: 'Catat Keluar' }).click()
  await expect(found).toBeVisible(patiently)
  await button(page, 'Pilih Santri Ini').click()
  await expect(page.getByRole('alert')).toContainText('Santri Masih di Luar Pondok')
  await expect(button(page, 'SANTRI BELUM KEMBALI')).toBeDisabled()
  await page.getByRole('tab', { name: 'Riwayat & Aktif' }).click()

  await context.setOffline(false)
  const permits = async () => {
    const uploads = await school.received('sync/upload')
    return uploads.flatMap(({ body }) => (body as { exitPermits?: { reason: string }[] }).exitPermits ?? [])
  }
  await expect.poll(permits, patiently).toMatchObject([{ reason: 'Berobat', status: 'keluar' }])

  // Another student's permit is not closed by this face.
  const other = page.getByRole('listitem').filter({ hasText: 'TERLAMBAT' })
  await other.getByRole('button', { name: 'Sudah Kembali' }).click()
  await expect(page.getByRole('alert')).toContainText('(terdeteksi: Ahmad Fauzan).', patiently)
  await button(page, 'Kembali').click()

  await ahmad.getByRole('button', { name: 'Sudah Kembali' }).click()
  await isTold(page, 'Ahmad Fauzan telah dikonfirmasi kembali via Face ID.', patiently)
  await expect(page.getByText('1 di Luar')).toBeVisible()
  await expect(card(page, 'Ahmad Fauzan').first()).toContainText('KEMBALI')
  await expect.poll(() => school.received('/returned'), patiently).toHaveLength(1)
})
