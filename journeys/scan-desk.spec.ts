/*
 * Drives an attendance desk in the browser: cards pass with and without a network, around a noon
 * prayer, and across midnight. A test signs in, opens the desk, moves the page's clock instead of
 * waiting, and compares what the page shows with what the school fixture received. The noon tests
 * build on a chain of helpers: openNoonDesk sets both clocks and stops at the password dialog,
 * confirm answers it, and startNoonPrayer joins the two and lets a minute pass. holdUp keeps a
 * request waiting so that a test can act before the answer comes.
 */
import type { Page } from '@playwright/test'
import { createStudents } from '../school/data/students'
import { ahmad, aisyah, goOffline, lastResult, minutesLater, openDesk, scan } from './everyday'
import { expect, type School, test } from './fixtures'

test('a student holds a card to the reader, twice, and then a stranger does', async ({
  page,
  school,
  signIn,
}) => {
  await signIn('guru')
  await openDesk(page)
  await scan(page, ahmad)
  await expect(lastResult(page)).toContainText(/HADIR.*Ahmad Fauzan/)
  await scan(page, ahmad)
  await expect(lastResult(page)).toContainText(/SUDAH ABSEN.*Ahmad Fauzan/)
  await scan(page, '123456')
  await expect(lastResult(page)).toContainText(/TIDAK DIKENAL.*123456/)

  // Fires the page's timers for twenty seconds without waiting that long. The request itself still
  // takes real time, hence the poll below.
  await page.clock.runFor(20_000)
  // An array in toMatchObject must match in length too, so one request with one record is
  // expected: neither the second scan of Ahmad nor the unknown card may add another.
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
  // The number matters further down, where the desk must report exactly 50 waiting records.
  const students = createStudents(60, 1, '2026-03-03').slice(0, 50)
  await signIn('guru')
  await openDesk(page)
  await goOffline(page)
  for (const { card, nis } of students) {
    await scan(page, card)
    // Waits for this student to appear before the next card is scanned. The number may stand in
    // more than one place, and without first() a second match would fail the check.
    await expect(page.getByText(`NIS: ${nis}`).first()).toBeVisible()
  }
  await expect(page.getByText('50 menunggu dikirim')).toBeVisible()
  // Nothing may have arrived yet, otherwise the check after the network returns would not show
  // that the waiting records were sent then.
  expect(await school.received('absensi/sync')).toEqual([])

  await context.setOffline(false)
  await expect(page.getByText('Semua terkirim')).toBeVisible()
  // The records may be spread over several requests, so they are flattened into one list first.
  const sent = (await school.received('absensi/sync')).flatMap(
    request => (request.body as { absensiList: { siswaId: string }[] }).absensiList,
  )
  // Sets ignore the order and a repeated upload, but a missing or a foreign student still fails
  // the comparison.
  expect(new Set(sent.map(record => record.siswaId))).toEqual(new Set(students.map(({ id }) => id)))
})

/** What a screen reader tells of the last card. */
const spoken = (page: Page) => page.getByRole('main').getByRole('alert')

const confirm = async (page: Page) => {
  await page.getByLabel('Password akun Anda').fill('demo-selvagra')
  await page.getByRole('button', { name: 'Ya, lanjutkan' }).click()
  // The dialog closes only after the click has taken effect, so callers can go on with the desk
  // behind it.
  await expect(page.getByRole('dialog')).toBeHidden()
}

/** Requests to this address wait until the returned function is called. */
async function holdUp(page: Page, address: string) {
  // The executor of a promise runs at once, so the real resolve has replaced this placeholder
  // before the function returns.
  let letGo = () => {}
  const isFree = new Promise<void>(resolve => {
    letGo = resolve
  })
  await page.route(address, async route => {
    // Requests share one promise: those that came early are released together, and later ones pass
    // without a wait.
    await isFree
    await route.continue()
  })
  return letGo
}

async function openNoonDesk(page: Page, school: School, signIn: (account: string) => Promise<void>) {
  const noon = '2026-03-03T12:05:00+07:00'
  // The school and the page must agree on the time before anybody signs in, so both are set to the
  // same moment.
  await school.reset({ now: noon })
  await page.clock.setSystemTime(noon)
  await signIn('guru')
  await openDesk(page)
  // This only opens the dialog. The caller answers it, which lets a test step in between the
  // password and the school's reply.
  await page.getByRole('button', { name: 'Shalat dimulai Putra' }).click()
}

/** The boys begin to pray at 12:05, and a minute later Ahmad comes. */
async function startNoonPrayer(...desk: Parameters<typeof openNoonDesk>) {
  const [page] = desk
  await openNoonDesk(...desk)
  await confirm(page)
  await expect(page.getByText(/^Putra · Dimulai 12:/)).toBeVisible()
  // Moves the desk from 12:05 to 12:06, so that the next scan falls clearly after the start of the
  // prayer.
  await page.clock.fastForward(60_000)
}

test('while the school checks who starts the prayer, cards count', async ({ page, school, signIn }) => {
  await openNoonDesk(page, school, signIn)
  // The hold must be in place before Enter sends the password, or the answer could arrive before
  // the scan.
  const answer = await holdUp(page, '**/absensi/shalat/mulai')
  const password = page.getByLabel('Password akun Anda')
  await password.fill('demo-selvagra')
  await password.press('Enter')
  // The disabled field shows that the answer is still awaited, so the scan below falls into that
  // time.
  await expect(password).toBeDisabled()
  await scan(page, ahmad)
  // A dialog hides it from screen readers.
  await expect(page.getByText('Ahmad Fauzan HADIR')).toBeAttached()
  answer()
  await expect(page.getByText(/^Putra · Dimulai 12:/)).toBeVisible()
})

test('once the boys pray, boys are late and girls are not', async ({ page, school, signIn }) => {
  await startNoonPrayer(page, school, signIn)
  await scan(page, ahmad)
  await expect(spoken(page)).toHaveText('Ahmad Fauzan TERLAMBAT')
  await scan(page, aisyah)
  await expect(spoken(page)).toHaveText('Aisyah Putri HADIR')
})

test('a desk in a prayer goes on after Android has closed it without a network, and who was late stays late', async ({
  context,
  page: closed,
  school,
  signIn,
}) => {
  await startNoonPrayer(closed, school, signIn)
  // The network goes before the page closes, so the reopened desk can learn of the prayer only
  // from what the device kept.
  await goOffline(closed)
  await closed.close()
  const page = await context.newPage()
  await page.goto('/')
  await page.getByRole('button', { name: /^Absensi Kegiatan/ }).click()
  await page.getByRole('button', { name: 'Verifikasi & Mulai Presensi' }).click()
  await expect(page.getByText(/^Putra · Dimulai 12:/)).toBeVisible()
  await scan(page, ahmad)
  await expect(spoken(page)).toHaveText('Ahmad Fauzan TERLAMBAT')

  // With a network, whoever opens the closed application may be a student.
  await context.setOffline(false)
  await page.close()
  const next = await context.newPage()
  await next.goto('/')
  await next.getByRole('button', { name: /^Absensi Kegiatan/ }).click()
  await next.getByRole('button', { name: 'Verifikasi & Mulai Presensi' }).click()
  await expect(next.getByLabel('Password Akun Anda')).toBeVisible()
})

test('a prayer that was started too early is cancelled, and nobody was late', async ({
  page,
  school,
  signIn,
}) => {
  await startNoonPrayer(page, school, signIn)
  // Holds the upload on its way, so that the prayer is cancelled while a late record is still in
  // transit.
  const arrive = await holdUp(page, '**/absensi/sync')
  await scan(page, ahmad)
  await expect(spoken(page)).toHaveText('Ahmad Fauzan TERLAMBAT')
  // Listening starts before the clock runs, because a request that left earlier would be missed.
  // Awaiting it later ensures that the late record has left before the cancellation.
  const leaves = page.waitForRequest('**/absensi/sync')
  await page.clock.runFor(20_000)
  await leaves
  await page.getByRole('button', { name: 'Batalkan Putra' }).click()
  await confirm(page)
  await expect(page.getByRole('button', { name: 'Shalat dimulai Putra' })).toBeVisible()
  await expect(lastResult(page)).toBeHidden()

  // The record reaches the school as late only now, and the next upload corrects it.
  arrive()
  const told = async () =>
    (await school.received('absensi/sync')).flatMap(({ body }) =>
      (body as { absensiList: { status: string }[] }).absensiList.map(({ status }) => status),
    )
  // The order counts: the held upload arrives first with Terlambat, and the correction follows
  // with Hadir.
  await minutesLater(page, () => expect.poll(told).toEqual(['Terlambat', 'Hadir']))
  await expect(page.getByText('Semua terkirim')).toBeVisible()
  await page.getByRole('button', { name: 'Riwayat' }).click()
  await expect(page.getByRole('button', { name: /^Ahmad Fauzan/ })).toContainText('Hadir')
})

test('a guard who may not look back keeps the desk', async ({ page, signIn }) => {
  await signIn('satpam')
  await openDesk(page)
  // This button proves that the desk is drawn. Without it, the check for a hidden Riwayat would
  // also pass on an empty page.
  await expect(page.getByRole('button', { name: 'Sinkronkan Absensi' })).toBeVisible()
  await expect(page.getByRole('button', { name: 'Riwayat' })).toBeHidden()
})

test('a desk that stays open overnight begins the next day anew', async ({ page, school, signIn }) => {
  // Takes the day and time together: '03T06:31:00' becomes 2026-03-03T06:31:00+07:00.
  const fauzanScansAt = async (time: string) => {
    await page.clock.setSystemTime(`2026-03-${time}+07:00`)
    await scan(page, ahmad)
  }
  await school.reset({ now: '2026-03-03T06:20:00+07:00' })
  await page.clock.setSystemTime('2026-03-03T06:20:00+07:00')
  await signIn('guru')
  await openDesk(page)
  await fauzanScansAt('03T06:31:00')
  await expect(lastResult(page)).toContainText('TERLAMBAT')
  // At 06:46 the time is over, yet Ahmad, who was recorded at 06:31, is told that he is already
  // present. Aisyah has no record and is turned away, so the count stays at one.
  await fauzanScansAt('03T06:46:00')
  await expect(lastResult(page)).toContainText('SUDAH ABSEN')
  await scan(page, aisyah)
  await expect(lastResult(page)).toContainText(/WAKTU HABIS.*Aisyah Putri/)
  await expect(page.getByText('1 santri')).toBeVisible()

  await page.clock.setSystemTime('2026-03-04T00:00:00+07:00')
  // Setting the time fires no timers. Running a minute of them lets the open desk notice the new
  // date.
  await page.clock.runFor(60_000)
  await expect(page.getByText('Belum ada absensi hari ini')).toBeVisible()
  await expect(spoken(page)).toHaveText('')
  // One minute apart, these two scans pin the opening time: 05:14 is refused and 05:15 already
  // counts.
  await fauzanScansAt('04T05:14:00')
  await expect(spoken(page)).toHaveText('Presensi dibuka mulai pukul 05:15 WIB')
  await fauzanScansAt('04T05:15:00')
  await expect(spoken(page)).toHaveText('Ahmad Fauzan HADIR')
})
