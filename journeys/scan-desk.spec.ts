import type { Page } from '@playwright/test'
import { createStudents } from '../school/data/students'
import { openDesk, scan } from './everyday'
import { expect, test } from './fixtures'

/** Stays until the next one, while the large result closes after two seconds. */
const lastResult = (page: Page) => page.getByRole('region', { name: 'Hasil terakhir' })

test('a student holds a card to the reader, twice, and then a stranger does', async ({
  page,
  school,
  signIn,
}) => {
  await signIn('guru')
  await openDesk(page)
  await scan(page, '1446253060')
  await expect(lastResult(page)).toContainText(/HADIR.*Ahmad Fauzan/)
  await scan(page, '1446253060')
  await expect(lastResult(page)).toContainText(/SUDAH ABSEN.*Ahmad Fauzan/)
  await scan(page, '123456')
  await expect(lastResult(page)).toContainText(/TIDAK DIKENAL.*123456/)

  await page.clock.runFor(20_000)
  await expect
    .poll(() => school.received('absensi/sync'))
    .toMatchObject([{ body: { absensiList: [{ siswaId: 'siswa-1', status: 'Hadir' }] } }])
  await expect(page.getByText('Semua terkirim')).toBeVisible()
})

test('fifty students pass while there is no network, and the school hears of all of them', async ({
  context,
  page,
  school,
  signIn,
}) => {
  const students = createStudents(60, 1, '2026-03-03').slice(0, 50)
  await signIn('guru')
  await openDesk(page)
  await context.setOffline(true)
  for (const { card, nis } of students) {
    await scan(page, card)
    await expect(page.getByText(`NIS: ${nis}`).first()).toBeVisible()
  }
  await expect(page.getByText('50 menunggu dikirim')).toBeVisible()
  expect(await school.received('absensi/sync')).toEqual([])

  await context.setOffline(false)
  await expect(page.getByText('Semua terkirim')).toBeVisible()
  const sent = (await school.received('absensi/sync')).flatMap(
    request => (request.body as { absensiList: { siswaId: string }[] }).absensiList,
  )
  expect(new Set(sent.map(record => record.siswaId))).toEqual(new Set(students.map(({ id }) => id)))
})

test('once the boys pray, boys are late and girls are not', async ({ page, school, signIn }) => {
  const noon = '2026-03-03T12:05:00+07:00'
  await school.reset({ now: noon })
  await page.clock.setSystemTime(noon)
  await signIn('guru')
  await openDesk(page)
  await page.getByRole('button', { name: 'Shalat dimulai Putra' }).click()
  await page.getByLabel('Password akun Anda').fill('demo-selvagra')
  await page.getByRole('button', { name: 'Ya, lanjutkan' }).click()
  await expect(page.getByText(/^Putra · Dimulai 12:/)).toBeVisible()

  await page.clock.fastForward(60_000)
  await scan(page, '1446253060')
  await expect(lastResult(page)).toContainText(/TERLAMBAT.*Ahmad Fauzan/)
  await scan(page, '2864434397')
  await expect(lastResult(page)).toContainText(/HADIR.*Aisyah Putri/)
})

test('a desk that stays open overnight begins the next day anew', async ({ page, school, signIn }) => {
  const fauzanScansAt = async (time: string) => {
    await page.clock.setSystemTime(`2026-03-${time}+07:00`)
    await scan(page, '1446253060')
  }
  await school.reset({ now: '2026-03-03T06:20:00+07:00' })
  await page.clock.setSystemTime('2026-03-03T06:20:00+07:00')
  await signIn('guru')
  await openDesk(page)
  await fauzanScansAt('03T06:31:00')
  await expect(lastResult(page)).toContainText('TERLAMBAT')
  await fauzanScansAt('03T06:46:00')
  await expect(lastResult(page)).toContainText('SUDAH ABSEN')
  await scan(page, '2864434397')
  await expect(lastResult(page)).toContainText(/WAKTU HABIS.*Aisyah Putri/)
  await expect(page.getByText('1 santri')).toBeVisible()

  await page.clock.setSystemTime('2026-03-04T00:00:00+07:00')
  await page.clock.runFor(60_000)
  await expect(page.getByText('Belum ada absensi hari ini')).toBeVisible()
  await fauzanScansAt('04T05:14:59')
  await expect(lastResult(page)).toContainText('BELUM DIBUKA')
  await fauzanScansAt('04T05:15:00')
  await expect(lastResult(page)).toContainText('HADIR')
})
