/*
 * Drives the picker in a real browser against a local database of its own for each test. Form
 * plays the owner: it holds the chosen student and hands it back, which switches the picker
 * between search field and card. Two tests replace the collection's find to control when or
 * whether a search ends. The others go through the real filters.
 */
import { useState } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createLocalDatabase, type LocalDatabase, localDatabaseProvider, SantriModel } from '@/core/database'
import { renderInApp } from '../testing'
import { StudentPicker } from '.'

/**
 * The number doubles as the server id, so it must differ for each student in a test.
 */
const santri = (noInduk: string, nama: string, status = 'aktif') =>
  SantriModel.create({ serverId: noInduk, noInduk, nama, status, kamar: 'Al-Fatih 1', kelas: '7A' })

const onSelected = vi.fn<(student: SantriModel) => void>()

/**
 * Records the choice in the spy before storing it, so a test can count calls apart from what is
 * drawn.
 */
function Form() {
  const [student, setStudent] = useState<SantriModel | null>(null)
  return (
    <StudentPicker
      selectedStudent={student}
      onSelected={chosen => {
        onSelected(chosen)
        setStudent(chosen)
      }}
      onClear={() => setStudent(null)}
      hintText="Ketik nama atau NIS santri..."
    />
  )
}

let database: LocalDatabase

// The random name keeps tests from seeing each other's rows. The students are stored before the
// form is drawn, because an empty collection counts as a failed search.
beforeEach(async () => {
  database = createLocalDatabase(`test-${crypto.randomUUID()}`)
  await database.open()
  // One status has a capital and one is not active, so the filter is tested on both letter case
  // and exclusion.
  await database.santriCollection.putAll([
    santri('240001', 'Ahmad Fauzan', 'Aktif'),
    santri('240002', 'Aisyah Putri'),
    santri('240003', 'Ahmad Lulus', 'lulus'),
  ])
  onSelected.mockClear()
  await renderInApp(<Form />, { overrides: [localDatabaseProvider.overrideWith(() => database)] })
})
afterEach(() => database.close())

const field = page.getByPlaceholder('Ketik nama atau NIS santri...')
const button = (name: string | RegExp) => page.getByRole('button', { name })
const rows = () => page.getByRole('listitem').elements().length
const spinner = page.getByRole('progressbar')

test('a search begins with two letters and finds active students by name or number', async () => {
  // One letter is below the minimum of two, so the stage stays idle and no spinner may appear.
  await field.fill('a')
  expect(spinner.query()).toBeNull()
  // Trimmed, this is three letters. It fits both Ahmad Fauzan and Ahmad Lulus, but the second is
  // not active, so one row is left.
  await field.fill(' AHM ')
  await expect.element(button(/Ahmad Fauzan/)).toBeVisible()
  expect(rows()).toBe(1)
  await field.fill('0002')
  await expect.element(button(/Aisyah Putri/)).toBeVisible()
  await field.fill('lulus')
  await expect.element(page.getByText('Santri aktif tidak ditemukan untuk "lulus"')).toBeVisible()
})

test('a student is chosen when the sheet is confirmed, and can be changed', async () => {
  await field.fill('ahm')
  await expect.element(page.getByRole('mark')).toHaveTextContent('Ahm')
  await button(/Ahmad Fauzan/).click()
  await button('Batal, Cari Lagi').click()
  await expect.element(button('Pilih Santri Ini')).not.toBeInTheDocument()
  // Cancelling leaves the search as it was, so the user can pick another row without typing again.
  await expect.element(field).toHaveValue('ahm')

  await button(/Ahmad Fauzan/).click()
  await button('Pilih Santri Ini').click()
  await expect.element(page.getByText('NIS: 240001')).toBeVisible()
  expect(onSelected).toHaveBeenCalledOnce()
  await button(/Ganti/).click()
  await expect.element(field).toHaveValue('')
  expect(rows()).toBe(0)
})

test('a search that ends late neither fills a cleared field nor leaves it spinning', async () => {
  let answer = (_students: SantriModel[]) => {}
  // Each call hands its resolver to `answer`, so the test decides when the read ends.
  const all = vi.fn(() => new Promise<SantriModel[]>(resolve => (answer = resolve)))
  vi.spyOn(database.santriCollection, 'find').mockReturnValue({ all } as never)
  await field.fill('ahmad')
  // The search starts only after its typing pause, so the call has to be awaited before the field
  // is cleared. Otherwise the test would cover a search that never began.
  await expect.poll(() => all.mock.calls.length).toBe(1)
  await expect.element(spinner).toBeVisible()
  await button('Hapus pencarian').click()
  // Clearing has taken a newer turn, so this answer belongs to an old one and must be dropped.
  answer([santri('240001', 'Ahmad Fauzan')])
  // Absence cannot be awaited, so one frame gives a wrongly accepted answer the chance to be drawn
  // first.
  await new Promise(requestAnimationFrame)
  expect(rows()).toBe(0)
  expect(spinner.query()).toBeNull()
})

test('a search that fails says so and can be tried again', async () => {
  // Only the first call throws. The retry reaches the real collection, which works because a
  // failed read is not kept.
  vi.spyOn(database.santriCollection, 'find').mockImplementationOnce(() => {
    throw new Error('locked')
  })
  await field.fill('ahmad')
  await button('Coba Lagi').click()
  await expect.element(button(/Ahmad Fauzan/)).toBeVisible()
  expect(spinner.query()).toBeNull()
})

test('the picker is used with the keyboard alone', async () => {
  await field.fill('ahmad')
  await expect.element(button(/Ahmad Fauzan/)).toBeVisible()
  // The second Tab has to land on the first result, where Enter opens the sheet as a tap does.
  await userEvent.keyboard('{Tab}{Tab}{Enter}')
  await expect.element(button('Pilih Santri Ini')).toBeVisible()
})
