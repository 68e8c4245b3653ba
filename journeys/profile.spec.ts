/*
 * Covers what a person does on the profile page: signing out with scans still unsent, and signing
 * in by fingerprint across password changes. The scans are written straight into the app's own
 * IndexedDB and counted there, so the tests can tell what the device keeps even without a network.
 * The setup order matters: the app must have synced, which means its database exists, and the
 * network must be gone before the scans are stored. The fingerprint test is one long chain in
 * which each password depends on the step before.
 */
import type { Page } from '@playwright/test'
import { goOffline, isSynced, isTold } from './everyday'
import { expect, test } from './fixtures'

const openProfile = (page: Page) => page.getByRole('button', { name: 'Profil', exact: true }).click()
const choose = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name }).click()

/** The school hears of a sign-out first, and may take its time. */
const expectSignedOut = (page: Page) =>
  expect(page.getByRole('button', { name: 'Masuk', exact: true })).toBeVisible({ timeout: 20_000 })

/**
 * Without a choice it stops at the app's question, so that the caller can read it first. With one
 * it answers at once.
 */
async function leave(page: Page, choice?: string) {
  await page.getByRole('button', { name: 'Keluar dari Akun' }).click()
  if (choice) await choose(page, choice)
}

test.describe('a guard ends a shift with three scans that the school does not have yet', () => {
  test.beforeEach(async ({ page, signIn }) => {
    await signIn('satpam')
    await isSynced(page)
    await openProfile(page)
    // With a network they would go up by themselves.
    await goOffline(page)
    await keepScans(page, 3)
  })

  test('he thinks again, and finds no network', async ({ page }) => {
    await leave(page)
    await expect(page.getByText('Terdapat 3 transaksi offline yang belum diunggah')).toBeVisible()
    await choose(page, 'Batal')
    // This choice asks a second time before it deletes. Cancelling there must leave all three
    // scans, which the count at the end proves.
    await leave(page, 'Bersihkan & Keluar')
    await expect(page.getByText('menghapus 3 data transaksi offline')).toBeVisible()
    await choose(page, 'Batal')
    await leave(page, 'Sync Sekarang')
    // The sync has failed by the time this message shows, so the count below is no longer in
    // motion.
    await isTold(page, '❌ Sinkronisasi gagal. Pastikan HP terhubung ke internet.')
    expect(await scansWaiting(page)).toBe(3)
  })

  test('he sends them first', async ({ page, context, school }) => {
    await leave(page)
    await expect(page.getByText('Terdapat 3 transaksi offline yang belum diunggah')).toBeVisible()
    await context.setOffline(false)
    await choose(page, 'Sync Sekarang')
    await isTold(page, '✅ Sinkronisasi berhasil! Silakan coba keluar akun lagi.')
    // The requests are searched as one text, wherever the id sits in them. 'scan-3' is the last of
    // the ids that were stored.
    expect(JSON.stringify(await school.received('sync'))).toContain('scan-3')
    await leave(page, 'Keluar')
    await expectSignedOut(page)
  })

  test('he leaves all the same, and they wait for the network', async ({ page }) => {
    await leave(page, 'Tetap Keluar')
    await expectSignedOut(page)
    // The network is still off, so the scans cannot have left the device and must have outlived
    // the sign-out.
    expect(await scansWaiting(page)).toBe(3)
  })

  test('he throws them away', async ({ page }) => {
    await leave(page, 'Bersihkan & Keluar')
    await choose(page, 'Ya, Bersihkan & Keluar')
    await expectSignedOut(page)
    expect(await scansWaiting(page)).toBe(0)
  })
})

test('a teacher signs in by finger, also after changing the password', async ({ page, school, signIn }) => {
  // Comes before the sign-in, so the app finds a reader from the start.
  await useFinger(page)
  await signIn('guru')
  await openProfile(page)
  const finger = page.getByRole('switch', { name: 'Login Sidik Jari / Biometrik' })
  await finger.click()
  await page.getByLabel('Password', { exact: true }).fill('salah')
  await choose(page, 'Konfirmasi')
  await expect(page.getByRole('alert')).toHaveText('Password salah atau verifikasi biometrik gagal')
  // The dialog has to stay open after the wrong password, as the right one goes into the same
  // field.
  await page.getByLabel('Password', { exact: true }).fill('demo-selvagra')
  await choose(page, 'Konfirmasi')
  await expect(finger).toBeChecked()

  // Whoever goes back while the school takes its time must hear what became of the password.
  const changeAndGoBack = async (current: string, next: string) => {
    await page.getByRole('button', { name: 'Ubah Password' }).click()
    await page.getByLabel('PASSWORD SEKARANG').fill(current)
    await page.getByLabel('PASSWORD BARU', { exact: true }).fill(next)
    await page.getByLabel('KONFIRMASI PASSWORD BARU').fill(next)
    await choose(page, 'Simpan')
    // Sent right after saving, while the late answer is still on its way.
    await page.keyboard.press('Escape')
  }
  // First round: the change works but is slow, and the message must arrive although the dialog was
  // left.
  await school.fault({ path: 'auth/change-password', kind: 'late', times: 1 })
  await changeAndGoBack('demo-selvagra', 'bismillah1')
  await isTold(page, 'Password berhasil diperbarui.')
  // Second round: the change is refused and the next login is slow, so the app can only say that
  // the password may have changed. In fact 'bismillah1' still holds.
  await school.fault({ path: 'auth/change-password', kind: 'refused', times: 1 })
  await school.fault({ path: 'auth/login', kind: 'late', times: 1 })
  await changeAndGoBack('bismillah1', 'bismillah2')
  await isTold(page, 'Password mungkin sudah berubah. Coba masuk dengan password baru.')

  await leave(page, 'Keluar')
  // Nobody types a password here, so the last login must carry the one the app kept. It is polled
  // because the request follows the sign-out in its own time, and until then the body may be
  // missing or older.
  await expect
    .poll(async () => (await school.received('auth/login')).at(-1)?.body)
    .toMatchObject({
      password: 'bismillah1',
    })
  await expect(page.getByRole('navigation')).toBeVisible()
})

/** A finger on the phone's reader that is always recognised. */
async function useFinger(page: Page) {
  // Speaks the DevTools protocol, so it works in Chromium only. The reader counts as built into
  // the device, passes each check of the user, and needs no touch.
  const device = await page.context().newCDPSession(page)
  await device.send('WebAuthn.enable')
  await device.send('WebAuthn.addVirtualAuthenticator', {
    options: {
      protocol: 'ctap2',
      transport: 'internal',
      hasUserVerification: true,
      isUserVerified: true,
      automaticPresenceSimulation: true,
    },
  })
}

/** Stores records as the checkpoints do when they are scanned without a network. */
async function keepScans(page: Page, count: number) {
  // The function runs in the browser and cannot see variables of the test, so `count` is handed
  // over.
  await page.evaluate(async count => {
    const now = new Date()
    const db = await new Promise<IDBDatabase>(resolve => {
      // Opened without a version, which takes the database as the app made it. If there were none
      // yet, an empty one would be created and the transaction below would throw.
      const opening = indexedDB.open('ordana_mobile')
      opening.onsuccess = () => resolve(opening.result)
    })
    const writing = db.transaction('PatrolModel', 'readwrite')
    for (let number = 1; number <= count; number++) {
      writing.objectStore('PatrolModel').add({
        localId: `scan-${number}`,
        userId: 'user-satpam',
        postId: 'pos-1',
        postName: 'Gerbang',
        scheduleId: null,
        postScheduleId: null,
        gpsLat: null,
        gpsLng: null,
        notes: null,
        scanTime: now,
        createdAt: now,
        radiusValid: true,
        isSopChecked: true,
        synced: false,
        waiting: 1,
      })
    }
    // Resolves when the whole transaction is written, not just requested. The handler cannot come
    // too late, as nothing is awaited between the first `add` and here.
    await new Promise(resolve => {
      writing.oncomplete = resolve
    })
    // A connection left open could block the app from upgrading or deleting its database.
    db.close()
  }, count)
}

function scansWaiting(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const db = await new Promise<IDBDatabase>(resolve => {
      const opening = indexedDB.open('ordana_mobile')
      opening.onsuccess = () => resolve(opening.result)
    })
    return new Promise(resolve => {
      // An index holds only records with a valid key in that field. Booleans are not valid keys,
      // so the stored scans are counted by `waiting: 1` and not by `synced: false`.
      const counting = db.transaction('PatrolModel').objectStore('PatrolModel').index('waiting').count()
      counting.onsuccess = () => {
        db.close()
        resolve(counting.result)
      }
    })
  })
}
