import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { renderInApp } from '@/ui/testing'
import { NotificationSettingsScreen } from './NotificationSettingsScreen'

const row = (name: string | RegExp) => page.getByRole('switch', { name })
const master = row('Tampilkan di Status Bar')
const permits = row('Perizinan Santri')

test('the master switch disables the others without changing them, and a reset restores all of them', async () => {
  const { device } = await renderInApp(<NotificationSettingsScreen />)
  await page.getByText('Perizinan Santri').click()
  await master.click()
  await expect.element(permits).toBeDisabled()
  await expect.element(permits).not.toBeChecked()
  await expect.element(row('Status Udzur Santri')).toBeChecked()
  await expect.element(row(/Layar Terkunci/)).toBeDisabled()

  await page.getByRole('button', { name: 'Reset ke Bawaan' }).click()
  // The message closes after two seconds, perhaps before a busy machine tells that it has clicked.
  await Promise.all([
    expect.element(page.getByText('Pengaturan notifikasi berhasil direset ke bawaan.')).toBeVisible(),
    page.getByRole('button', { name: 'Reset', exact: true }).click(),
  ])
  await expect.element(permits).toBeChecked()
  await expect.element(permits).toBeEnabled()
  expect(device.preferences.entries.get('notif_setting_cat_izin')).toBe(true)
  expect(device.preferences.entries.get('notif_setting_cat_sync')).toBe(false)
})
