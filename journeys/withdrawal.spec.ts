import type { Page } from '@playwright/test'
import { cards, isTold, openMenu } from './everyday'
import { expect, test } from './fixtures'

const submit = async (page: Page, name: string) => {
  await page.getByRole('tab', { name: 'Ajukan' }).click()
  await page.getByLabel('Ketik nama atau NIS santri').fill(name)
  await cards(page, 'Santri mukim').first().getByRole('button').click()
  await page.getByRole('button', { name: 'Pilih Santri Ini' }).click()
  await page.getByRole('button', { name: 'Pindah sekolah' }).click()
  await page.getByRole('button', { name: 'Ajukan', exact: true }).click()
  await page.getByRole('button', { name: 'Tidak' }).click()
}

test('the chair of the foundation lets a student go, and takes an issued letter back', async ({
  page,
  signIn,
  school,
}) => {
  await signIn('ketua')
  await openMenu(page, 'Santri Boyong')
  await submit(page, 'Ahmad Fauzan')
  await expect(cards(page, 'Pengajuan boyong').filter({ hasText: 'Ahmad Fauzan' })).toContainText('Diajukan')
  const sent = (await school.received('boyong')).filter(({ method }) => method === 'POST')
  expect(sent.map(({ body }) => body)).toEqual([
    { siswaId: 'siswa-1', alasan: 'Pindah sekolah', lanjut: false },
  ])

  await page.getByRole('tab', { name: 'Riwayat' }).click()
  await page.getByRole('button', { name: 'Terbit', exact: true }).click()
  const issued = cards(page, 'Riwayat surat boyong')
  await expect(issued).toHaveCount(2)
  await issued
    .first()
    .getByRole('button', { name: /^Batalkan/ })
    .click()
  await page.getByLabel('Alasan').fill('Salah santri')
  await page.getByRole('button', { name: 'Batalkan boyong', exact: true }).click()
  await expect(issued).toHaveCount(1)
})

test('somebody else is told that only the chair may do it', async ({ page, signIn }) => {
  await signIn('superadmin')
  await openMenu(page, 'Santri Boyong')
  await submit(page, 'Ahmad Fauzan')
  await isTold(page, 'Hanya Ketua Yayasan yang dapat mengajukan boyong.')
  await expect(page.getByRole('tab', { name: 'Ajukan' })).toHaveAttribute('aria-selected', 'true')

  // Whoever looks at the requests meanwhile need not search again.
  await page.getByRole('tab', { name: 'Diproses' }).click()
  await page.getByRole('tab', { name: 'Ajukan' }).click()
  await expect(cards(page, 'Santri mukim').first()).toContainText('Ahmad Fauzan')
})
