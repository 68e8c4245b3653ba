import type { Page } from '@playwright/test'
import { expect, type School, test } from './fixtures'

const night = '2026-03-04T01:00:00+07:00'
const shift = { userId: 'user-satpam', scheduleId: 'jadwal-user-satpam-2026-03-03' }

/** What the guard has scanned since the evening, on the tablet at the gate. */
async function recordShift({ address }: School) {
  const ask = async (path: string, body: unknown, token = '') => {
    const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` }
    const answer = await fetch(`${address}/api/${path}`, {
      method: 'POST',
      headers,
      body: JSON.stringify(body),
    })
    return answer.json()
  }
  const { token } = await ask('auth/login', { email: 'satpam', password: 'demo-selvagra' })
  const scan = (slot: number, postName: string, scanTime: string) => ({
    ...shift,
    id: `malam-${slot}`,
    postId: `pos-${slot}`,
    postScheduleId: `slot-shift-malam-${slot}`,
    postName,
    scanTime,
    isSopChecked: true,
    radiusValid: true,
    notes: null,
  })
  await ask(
    'sync/upload',
    {
      attendances: [
        { ...shift, id: 'masuk', checkInTime: '2026-03-03T14:55:00Z', status: 'hadir', radiusValid: true },
      ],
      patrols: [
        scan(1, 'Gerbang Utama', '2026-03-03T15:20:00Z'),
        scan(3, 'Asrama Putri', '2026-03-03T17:40:00Z'),
      ],
    },
    token,
  )
}

const round = (page: Page, post: string) => page.getByRole('button', { name: post, exact: true })

test('a guard looks at the phone at one in the morning: what is done, what was missed, what comes', async ({
  page,
  context,
  school,
  signIn,
}) => {
  await school.reset({ now: night })
  await context.clock.setSystemTime(new Date(night))
  await recordShift(school)
  await signIn('satpam')

  const today = page.getByRole('list', { name: 'Tugas hari ini' }).getByRole('listitem')
  await expect(today.first()).toHaveText(/Shift Malam: 22:00 - 06:00.*Sedang Berjalan/, { timeout: 30_000 })
  await expect(page.getByText('✅ Dinas Aktif (Masuk: 21:55)')).toBeVisible()

  await expect(round(page, 'Gerbang Utama P1')).toHaveAccessibleDescription(
    /^SELESAI 22:00.*Selesai 22:20 WIB/,
  )
  await expect(round(page, 'Asrama Putra P1')).toHaveAccessibleDescription('TERLEWAT 23:00 – 23:59 WIB')
  await expect(round(page, 'Asrama Putri P1')).toHaveAccessibleDescription(/^SELESAI/)
  await expect(round(page, 'Masjid P1')).toHaveAccessibleDescription('BELUM SCAN 01:00 – 01:59 WIB')

  await page.getByRole('button', { name: 'Instruksi Masjid' }).first().click()
  await expect(page.getByRole('dialog')).toContainText('Periksa pintu dan lampu di Masjid.')
  await page.getByRole('button', { name: 'Tutup' }).click()

  await page.getByRole('button', { name: 'Aktifitas' }).click()
  const lastNight = page.getByRole('region', { name: 'Selasa, 3 Maret 2026' })
  await expect(lastNight.getByRole('listitem').first()).toContainText('Gerbang Utama')
  await expect(page.getByRole('region', { name: 'Rabu, 4 Maret 2026' }).getByRole('listitem')).toHaveCount(1)
})
