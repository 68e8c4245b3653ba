import type { BrowserContext, Page, Worker } from '@playwright/test'
import { goOffline, isSynced, minutesLater, patiently, signOut, tapNotification, workerOf } from './everyday'
import { expect, type School, test } from './fixtures'

const bell = (page: Page) => page.getByRole('button', { name: /^Pemberitahuan/ })

/** What somebody in the office does at another device. */
async function inOffice(school: School, path: string, body: unknown) {
  const ask = async (path: string, body: unknown, token = '') => {
    const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` }
    const answer = await fetch(`${school.address}/api/${path}`, {
      method: 'POST',
      headers,
      body: JSON.stringify(body),
    })
    expect(answer.ok).toBe(true)
    return answer.json()
  }
  const { token } = await ask('auth/login', { email: 'admin', password: 'demo-selvagra' })
  await ask(path, body, token)
}

const writeTo = (school: School, to: string, title: string, route: string) =>
  inOffice(school, 'school/notifications', { to, title, route })

const recordIllness = (school: School, siswaId: string, jenisSakit: string) =>
  inOffice(school, 'absensi/udzur/sakit', {
    siswaId,
    jenisSakit,
    tanggalMulai: '2026-03-03',
    tanggalSelesai: '2026-03-08',
  })

/** Stands for the push service, and for a thumb on the status bar. */
async function phoneOf(context: BrowserContext, page: Page, school: School) {
  const { push } = await workerOf(context, page, school)
  const worker = context.serviceWorkers()[0] as Worker
  return {
    push: (title: string, data: Record<string, string>) => push({ notification: { title, body: '' }, data }),
    openPages: () =>
      worker.evaluate(async () => {
        const { clients } = globalThis as unknown as ServiceWorkerGlobalScope
        return (await clients.matchAll({ includeUncontrolled: true })).length
      }),
    titles: () =>
      worker.evaluate(async () => {
        const { registration, navigator } = globalThis as unknown as ServiceWorkerGlobalScope
        const shown = await navigator.locks.request('status-bar', () => registration.getNotifications())
        return shown.map(({ title }) => title)
      }),
    tap: (title: string) => tapNotification(context, title),
  }
}

/** What a father's home screen says about his son. */
async function sonAtHome(page: Page) {
  await isSynced(page)
  const present = page.getByText('Ahmad: Hadir')
  await expect(present).toBeVisible(patiently)
  return present
}

test.beforeEach(({ context, school }) =>
  context.grantPermissions(['notifications'], { origin: school.address }),
)

test('the school writes to a guard, who hears of it, opens it and clears the rest', async ({
  page,
  context,
  school,
  signIn,
}) => {
  await signIn('satpam')
  await isSynced(page)
  await expect(bell(page)).toHaveAccessibleName('Pemberitahuan, 3 belum dibaca')

  await writeTo(school, 'satpam', 'Atur Pemberitahuan Anda', '/pengaturan-notifikasi')
  const phone = await phoneOf(context, page, school)
  await phone.push('Atur Pemberitahuan Anda', { type: 'INFO' })
  await expect(bell(page)).toHaveAccessibleName('Pemberitahuan, 4 belum dibaca', patiently)
  await expect.poll(phone.titles).toEqual(['Atur Pemberitahuan Anda'])

  await bell(page).click()
  await page.getByRole('button', { name: /^Atur Pemberitahuan Anda/ }).click()
  await expect(page.getByRole('heading', { name: 'Pengaturan Notifikasi' })).toBeVisible()

  await page.getByRole('button', { name: 'Kembali' }).click()
  await expect(bell(page)).toHaveAccessibleName('Pemberitahuan, 3 belum dibaca')
  await bell(page).click()
  await page.getByRole('button', { name: 'Semua Dibaca' }).click()
  await page.keyboard.press('Escape')
  await expect(bell(page)).toHaveAccessibleName('Pemberitahuan')
  await expect.poll(() => school.received('notifications/read-all')).toHaveLength(1)
})

test('what a teacher has muted stays silent overnight, and a tap on other news opens it', async ({
  page,
  context,
  school,
  signIn,
}) => {
  await signIn('guru')
  await isSynced(page)
  await bell(page).click()
  await page.getByRole('button', { name: 'Pengaturan Notifikasi' }).click()
  await page.getByLabel('Pelanggaran Kedisiplinan').click()
  const phone = await phoneOf(context, page, school)

  await page.goto('about:blank')
  await expect.poll(phone.openPages).toBe(0)
  await phone.push('Santri terlambat', { type: 'pelanggaran' })
  await phone.push('Atur lagi', { type: 'izin', route: '/pengaturan-notifikasi' })
  await expect.poll(phone.titles).toEqual(['Atur lagi'])

  await phone.tap('Atur lagi')
  await expect.poll(phone.titles).toEqual([])
  await page.goto('/')
  await expect(page.getByRole('heading', { name: 'Pengaturan Notifikasi' })).toBeVisible()
  await expect(page.getByLabel('Pelanggaran Kedisiplinan')).not.toBeChecked()
})

test('a father opens news of his daughter and reads of her; without a network he gets back to his son', async ({
  page,
  context,
  school,
  signIn,
}) => {
  await signIn('wali')
  await isSynced(page)
  const phone = await phoneOf(context, page, school)
  await page.goto('about:blank')
  await expect.poll(phone.openPages).toBe(0)
  await phone.push('Aisyah Putri Sakit', { type: 'udzur' })
  await phone.tap('Aisyah Putri Sakit')
  await expect.poll(phone.titles).toEqual([])

  await page.goto('/')
  await expect(page.getByRole('heading', { level: 1 })).toHaveText('Riwayat Sakit', patiently)
  const child = (name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) })
  await expect(child('Aisyah Putri')).toBeVisible(patiently)

  await goOffline(page)
  await child('Aisyah Putri').click()
  await page.getByRole('dialog', { name: 'Pilih Anak' }).getByRole('button', { name: 'Ahmad Fauzan' }).click()
  await expect(child('Ahmad Fauzan')).toBeVisible()
  await expect(page.getByText('Data terbaru belum dapat dimuat.')).toBeVisible(patiently)
  await expect(page.getByRole('heading', { name: 'Daftar Catatan Sakit (1)' })).toBeVisible()
})

test('a father with the app open hears that his son is ill, and reads it at home and on the page that a tap opens', async ({
  page,
  context,
  school,
  signIn,
}) => {
  await signIn('wali')
  const present = await sonAtHome(page)
  const phone = await phoneOf(context, page, school)
  await recordIllness(school, 'siswa-1', 'Tipes')
  await phone.push('Ahmad Fauzan Sakit', { type: 'udzur' })
  await expect(present).toBeHidden(patiently)

  await phone.tap('Ahmad Fauzan Sakit')
  await expect(page.getByText('Tipes')).toBeVisible(patiently)

  // Whoever reads of his daughter in between comes back to his son.
  await phone.push('Aisyah Putri Belanja', { type: 'transaksi' })
  await phone.tap('Aisyah Putri Belanja')
  await expect(page.getByText('77240002')).toBeVisible(patiently)
  await page.goBack()
  await expect(page.getByText('Tipes')).toBeVisible()

  // Only staff may open the page behind this one.
  await phone.push('Kunjungan Anda telah dicatat', { type: 'kunjunganWali' })
  await phone.tap('Kunjungan Anda telah dicatat')
  await expect(page.getByRole('dialog', { name: 'Kunjungan Anda telah dicatat' })).toBeVisible()
  await expect(page.getByText('Akses Ditolak')).toBeHidden()
})

test('without any push a father’s home follows his son, and claims nothing while the school cannot be asked', async ({
  page,
  school,
  signIn,
}) => {
  await signIn('wali')
  const present = await sonAtHome(page)
  await school.fault({ path: 'portal-santri', kind: 'refused', times: 5 })
  await page.evaluate(() => void document.dispatchEvent(new Event('visibilitychange')))
  await expect(present).toBeHidden(patiently)
  await minutesLater(page, () => expect(present).toBeVisible({ timeout: 1000 }))

  await recordIllness(school, 'siswa-1', 'Tipes')
  await minutesLater(page, () => expect(present).toBeHidden({ timeout: 1000 }))
  await expect(page.getByText(/^Data sinkron/)).toBeVisible(patiently)
})

test('two people, one tablet: what the school still writes to the mother never reaches the guard', async ({
  page,
  context,
  school,
  signIn,
}) => {
  // There is no push service here, so `localStorage` keeps the subscription as the browser would.
  await context.addInitScript(() => {
    PushManager.prototype.getSubscription = async () =>
      localStorage.subscription
        ? ({ unsubscribe: async () => delete localStorage.subscription } as unknown as PushSubscription)
        : null
  })
  const subscribe = (person: string) =>
    page.evaluate(name => {
      localStorage.subscription = name
    }, person)
  await signIn('wali')
  await isSynced(page)
  await subscribe('wali')
  const phone = await phoneOf(context, page, school)
  const pushTo = async (person: string, title: string) => {
    const subscription = await page.evaluate(() => localStorage.subscription)
    if (subscription === person) await phone.push(title, { type: 'udzur' })
  }
  await pushTo('wali', 'Ahmad Fauzan Sakit')
  await expect.poll(phone.titles).toEqual(['Ahmad Fauzan Sakit'])

  await goOffline(page)
  await signOut(page)
  await context.setOffline(false)
  await signIn('satpam')
  await pushTo('wali', 'Ahmad Fauzan Sembuh')
  await subscribe('satpam')
  await pushTo('satpam', 'Jadwal Anda berubah')
  await expect.poll(phone.titles).toEqual(['Jadwal Anda berubah'])
})

test('what the school writes while a guard loads the page anew is shown once, and stands in the inbox', async ({
  page,
  context,
  school,
  signIn,
}) => {
  await signIn('satpam')
  await isSynced(page)
  await expect(bell(page)).toHaveAccessibleName('Pemberitahuan, 3 belum dibaca')
  const phone = await phoneOf(context, page, school)
  await writeTo(school, 'satpam', 'Rapat malam ini', '/izin')
  const reload = page.reload()
  await phone.push('Rapat malam ini', { type: 'INFO' })
  await reload
  await expect(bell(page)).toHaveAccessibleName('Pemberitahuan, 4 belum dibaca', patiently)
  await expect.poll(phone.titles).toEqual(['Rapat malam ini'])
})

test('a tap on a notification closes nothing that a guard still needs, and the lock screen shows nothing private', async ({
  page,
  context,
  school,
  signIn,
}) => {
  await signIn('satpam')
  await isSynced(page)
  const phone = await phoneOf(context, page, school)
  await phone.push('Selamat pagi', { type: 'INFO' })
  await phone.push('Atur lagi', { type: 'izin', route: '/pengaturan-notifikasi' })
  await expect.poll(phone.titles).toEqual(expect.arrayContaining(['Selamat pagi', 'Atur lagi']))

  const inbox = page.getByRole('dialog', { name: 'Pemberitahuan' })
  await bell(page).click()
  await phone.tap('Selamat pagi')
  await expect.poll(phone.titles).toEqual(['Atur lagi'])
  await expect(inbox).toBeVisible()
  await phone.tap('Atur lagi')
  await expect(page.getByRole('heading', { name: 'Pengaturan Notifikasi' })).toBeVisible()
  await expect(inbox).toBeHidden()

  await page.getByLabel('Layar Terkunci').click()
  await phone.push('Gaji sudah masuk', { type: 'INFO' })
  await expect.poll(phone.titles).toEqual(['Gaji sudah masuk'])
  await page.reload()
  await expect(bell(page)).toBeVisible()
  await expect.poll(phone.titles).toEqual([])
})

test('a notification about a violation leads students to their own ones, never to the page where staff record them', async ({
  page,
  school,
  signIn,
}) => {
  await writeTo(school, 'santri', 'Pelanggaran Santri Tercatat', '/pelanggaran')
  await signIn('santri')
  await isSynced(page)
  await bell(page).click()
  await page.getByRole('button', { name: /^Pelanggaran Santri Tercatat/ }).click()
  await expect(page.getByRole('heading', { level: 1 })).toHaveText('Riwayat Pelanggaran')
  await expect(page.getByRole('tab', { name: 'Catat Baru' })).toBeHidden()
})
