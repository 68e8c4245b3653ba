import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { renderInApp } from '../testing'
import { PasswordEntry, ProblemBox, SelectEntry, TextEntry } from '.'

const form = (state: { isBusy?: boolean; refused?: string; problem?: string }) => (
  <>
    {state.refused && <ProblemBox text={state.refused} />}
    <div style={{ height: 1500 }} />
    <TextEntry label="Nama" value="" problem={state.problem} />
    <TextEntry label="Toleransi" value="" problem={state.problem} />
    <PasswordEntry label="Password" value="salah" disabled={state.isBusy} autoComplete="current-password" />
    <button type="button">Kirim</button>
  </>
)

test('whoever was refused sees why, and goes on where the mistake is', async () => {
  const { show } = await renderInApp(form({}))
  await page.getByRole('button', { name: 'Kirim' }).click()
  await show(form({ problem: 'Wajib diisi' }))
  await expect.element(page.getByLabelText('Nama')).toHaveFocus()

  await page.getByRole('button', { name: 'Kirim' }).click()
  await show(form({ isBusy: true }))
  await show(form({}))
  await expect.element(page.getByLabelText('Password', { exact: true })).toHaveFocus()

  await show(form({ refused: 'Jadwal bentrok' }))
  await expect.element(page.getByRole('alert')).toBeInViewport()
  await show(form({}))
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument()
  await expect.element(page.getByLabelText('Nama')).toBeInTheDocument()
})

test('a select box is as high as a text entry', async () => {
  await renderInApp(
    <>
      <TextEntry label="Diagnosa" value="Flu" />
      <SelectEntry label="Keparahan" value="Ringan" options={['Ringan', 'Berat']} />
    </>,
  )
  const height = (label: string) => page.getByLabelText(label).element().getBoundingClientRect().height
  expect(height('Keparahan')).toBe(height('Diagnosa'))
})
