/*
 * Covers the ways into an account: by password, by activating it with a code, and by fingerprint.
 * enter fills the form, and signInsAt lists the names that reached the school, which tells how
 * often the application really tried. For the fingerprint tests, rememberFinger writes sealed
 * credentials straight into the browser's database and useReader attaches a virtual reader. A
 * reload then starts the application with both in place.
 */
import type { Page } from '@playwright/test'
import { home } from './everyday'
import { expect, type School, test } from './fixtures'

const nameField = (page: Page) => page.getByLabel('Username / NIS / Email')
const passwordField = (page: Page) => page.getByLabel('Password', { exact: true })
const signInButton = (page: Page) => page.getByRole('button', { name: 'Masuk', exact: true })
const fingerButton = (page: Page) => page.getByRole('button', { name: 'Masuk dengan Sidik Jari' })

async function enter(page: Page, name: string, password: string) {
  await nameField(page).fill(name)
  await passwordField(page).fill(password)
  await signInButton(page).click()
}

/**
 * Refused attempts are listed too, in the order in which they arrived.
 */
const signInsAt = async (school: School) =>
  (await school.received('auth/login')).map(({ body }) => (body as { email: string }).email)

test('a teacher mistypes the password, corrects it, and is still signed in after lunch', async ({
  page,
  school,
}) => {
  await page.goto('/')
  await signInButton(page).click()
  await expect(page.getByText('Username atau NIS wajib diisi')).toBeVisible()
  await expect(page.getByText('Password wajib diisi')).toBeVisible()

  // The spaces around the name stay in the field, but the school must receive 'guru' without them.
  await enter(page, ' guru ', 'demo-selvagr')
  await expect(page.getByRole('alert')).toHaveText('Username atau password salah.')
  await expect(nameField(page)).toHaveValue(' guru ')

  await passwordField(page).fill('demo-selvagra')
  // A double click must send one request. Together with the mistyped attempt that makes two
  // sign-ins in the check below, not three.
  await signInButton(page).dblclick()
  await expect(home(page)).toBeVisible()
  expect(await signInsAt(school)).toEqual(['guru', 'guru'])

  await page.reload()
  await expect(home(page)).toBeVisible()
})

test('a father who types the address without https gets to where he can sign in', async ({ page }) => {
  // Answers both http and https with the built page, so the change of address has to come from the
  // page itself.
  await page.route('*://sekolah.test/**', route => route.fulfill({ path: 'dist/index.html' }))
  await page.goto('http://sekolah.test/')
  await expect(page).toHaveURL('https://sekolah.test/')
})

test('a guard at a gate without network is told so, and gets in when it is back', async ({
  page,
  context,
}) => {
  await page.goto('/')
  // The page has to be loaded before the network goes, or there would be no form to fill in.
  await signInButton(page).waitFor()
  await context.setOffline(true)
  await enter(page, 'satpam', 'demo-selvagra')
  await expect(page.getByRole('alert')).toContainText('Periksa koneksi internet Anda')

  await context.setOffline(false)
  await signInButton(page).click()
  await expect(home(page)).toBeVisible()
})

test('a father activates his account with the code that the school sent him', async ({ page, school }) => {
  await page.goto('/')
  await page.getByRole('button', { name: 'Aktivasi Akun Wali Siswa' }).click()
  const phone = page.getByLabel('NOMOR WA / HP TERDAFTAR')
  // Eight digits are too few and are refused. The twelve digits below are accepted with their
  // dashes.
  await phone.fill('0812-3456')
  await page.getByRole('button', { name: 'Kirim OTP Aktivasi' }).click()
  await expect(page.getByRole('alert')).toHaveText('Nomor HP tidak valid.')
  await phone.fill('0812-3456-7890')
  await page.getByRole('button', { name: 'Kirim OTP Aktivasi' }).click()

  await expect(page.getByLabel('Digit 1')).toBeFocused()
  await expect(page.getByText('Mode Dev')).toBeHidden()
  // Typing without a click shows that the focus moves from one digit to the next. The sixth is
  // left out on purpose.
  await page.keyboard.type('12345')
  await page.getByRole('button', { name: 'Verifikasi OTP' }).click()
  await expect(page.getByRole('alert')).toHaveText('Kode OTP harus 6 digit lengkap.')
  // An incomplete code is stopped on the page and must not use up an attempt at the school.
  expect(await school.received('auth/verify-otp')).toHaveLength(0)
  await page.getByLabel('Digit 6').fill('6')
  await page.getByRole('button', { name: 'Verifikasi OTP' }).click()

  const activate = page.getByRole('button', { name: 'Aktifkan Akun Saya' })
  await page.getByLabel('PASSWORD BARU', { exact: true }).fill('bismillah')
  await page.getByLabel('KONFIRMASI PASSWORD BARU').fill('bismillah')
  // Both fields agree, but a password of letters alone keeps the button disabled. With a 1 added
  // to it, the button can be clicked.
  await expect(activate).toBeDisabled()
  await page.getByLabel('PASSWORD BARU', { exact: true }).fill('bismillah1')
  await page.getByLabel('KONFIRMASI PASSWORD BARU').fill('bismillah1')
  await activate.click()
  await expect(page.getByText('Aktivasi Sukses!')).toBeVisible()

  await page.getByRole('button', { name: 'Kembali ke Login' }).click()
  // The number typed earlier as 0812-3456-7890 is now the name to sign in with, without dashes.
  await enter(page, '081234567890', 'bismillah1')
  await expect(home(page)).toBeVisible()
})

test('the back gesture walks back through the activation and leaves the name as it was typed', async ({
  page,
}) => {
  await page.goto('/')
  await nameField(page).fill('wali')
  await page.getByRole('button', { name: 'Aktivasi Akun Wali Siswa' }).click()
  await page.getByLabel('NOMOR WA / HP TERDAFTAR').fill('081234567890')
  await page.keyboard.press('Enter')
  await page.getByLabel('Digit 1').waitFor()
  // Each step back undoes one screen: from the code to the phone number, then to the sign-in, with
  // both fields still filled.
  await page.goBack()
  await expect(page.getByLabel('NOMOR WA / HP TERDAFTAR')).toHaveValue('081234567890')
  await page.goBack()
  await expect(nameField(page)).toHaveValue('wali')
})

test.describe('with a fingerprint', () => {
  test.beforeEach(async ({ page }) => {
    // The application must have opened once, because rememberFinger writes into stores that it
    // expects to exist already.
    await page.goto('/')
    await signInButton(page).waitFor()
    await rememberFinger(page, 'guru')
  })

  test('a teacher is in before he has put the phone down', async ({ page, school }) => {
    await useReader(page)
    await page.reload()
    await expect(home(page)).toBeVisible()
    expect(await signInsAt(school)).toEqual(['guru'])
  })

  test('a colleague borrows the phone; the finger still opens its owner’s account', async ({
    page,
    school,
  }) => {
    const reader = await useReader(page)
    // With a refusing reader the reload stops at the sign-in form, where the colleague can use a
    // password.
    await reader.refuse()
    await page.reload()
    await fingerButton(page).waitFor()
    await enter(page, 'satpam', 'demo-selvagra')
    await expect(home(page)).toBeVisible()

    // Removes only the session. The stored fingerprint credentials remain, and must still be the
    // owner's after the colleague's sign-in.
    await forgetSession(page)
    await reader.recognise()
    await page.reload()
    await expect(home(page)).toBeVisible()
    expect(await signInsAt(school)).toEqual(['satpam', 'guru'])
  })

  test('a password changed at the office is refused once, not again and again', async ({ page, school }) => {
    // Replaces the entry from beforeEach with a password that the school no longer accepts.
    await rememberFinger(page, 'guru', 'yang-lama')
    await useReader(page)
    await page.reload()
    await expect(page.getByRole('alert')).toHaveText('Username atau password salah.')
    // Real time passes here, so that a repeated attempt would show up in the list. A check made at
    // once could miss it.
    await page.waitForTimeout(500)
    expect(await signInsAt(school)).toEqual(['guru'])
    await fingerButton(page).click()
    await expect.poll(() => signInsAt(school)).toEqual(['guru', 'guru'])
  })
})

/** A finger on the phone's reader, recognised until told otherwise. */
async function useReader(page: Page) {
  // The virtual reader is controlled through the DevTools protocol, which only Chromium browsers
  // offer.
  const device = await page.context().newCDPSession(page)
  await device.send('WebAuthn.enable')
  const { authenticatorId } = await device.send('WebAuthn.addVirtualAuthenticator', {
    options: {
      protocol: 'ctap2',
      transport: 'internal',
      hasUserVerification: true,
      isUserVerified: true,
      automaticPresenceSimulation: true,
    },
  })
  // Switches whether the reader recognises the finger, without removing the reader or what is
  // stored.
  const verify = (isUserVerified: boolean) =>
    device.send('WebAuthn.setUserVerified', { authenticatorId, isUserVerified })
  return { recognise: () => verify(true), refuse: () => verify(false) }
}

/** Stores the same as the switch "Sidik Jari" in somebody's profile. */
async function rememberFinger(page: Page, email: string, password = 'demo-selvagra') {
  // The function runs inside the page and cannot see variables of the test, so the entries are
  // handed over as an argument.
  await page.evaluate(
    async entries => {
      const db = await new Promise<IDBDatabase>(resolve => {
        const opening = indexedDB.open('ordana_device')
        opening.onsuccess = () => resolve(opening.result)
      })
      // The key is not extractable, yet IndexedDB can store it as an object. Both entries are
      // sealed with this new key, which replaces any earlier one.
      const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
        'encrypt',
        'decrypt',
      ])
      const sealed = await Promise.all(
        Object.entries(entries).map(async ([name, text]) => {
          // AES-GCM needs a different iv for each encryption under the same key. It is stored
          // beside the sealed bytes because decryption needs it again.
          const iv = crypto.getRandomValues(new Uint8Array(12))
          const bytes = new TextEncoder().encode(text)
          return {
            name,
            value: { iv, sealed: await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, bytes) },
          }
        }),
      )
      // The transaction opens only after the encryption is done, since IndexedDB commits a
      // transaction that is left idle during other awaits.
      const writing = db.transaction(['secrets', 'sealingKeys'], 'readwrite')
      writing.objectStore('sealingKeys').put(key, 'aes-gcm')
      for (const { name, value } of sealed) writing.objectStore('secrets').put(value, name)
      // The tests reload the page right afterwards, so the write has to be complete before this
      // returns.
      await new Promise(resolve => {
        writing.oncomplete = resolve
      })
      db.close()
    },
    { biometric_enabled: 'true', biometric_credentials: JSON.stringify({ email, password }) },
  )
}

async function forgetSession(page: Page) {
  await page.evaluate(async () => {
    const db = await new Promise<IDBDatabase>(resolve => {
      const opening = indexedDB.open('ordana_device')
      opening.onsuccess = () => resolve(opening.result)
    })
    const writing = db.transaction('secrets', 'readwrite')
    // The fingerprint entries lie in the same store under other names, which is why the store is
    // not simply emptied.
    for (const name of ['auth_token', 'auth_refresh_token', 'user_data'])
      writing.objectStore('secrets').delete(name)
    await new Promise(resolve => {
      writing.oncomplete = resolve
    })
    db.close()
  })
}
