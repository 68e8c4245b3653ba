/*
 * Drives the filter bar and its sheet as a person would, with a small owner that keeps the filter
 * and hands it back. Each new filter goes through one shared mock before it reaches the state, so
 * the tests can check both what was reported and what is then shown. The clock stands still,
 * because the expected filters depend on the current month.
 */
import { useState } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { toWib } from '@/core/time'
import { renderInApp } from '../testing'
import { type MonitoringFilter, MonitoringFilterBar, thisMonthFilter } from '.'

/**
 * Shared by the tests, so `openWith` clears it before each rendering. Otherwise the checks for
 * exactly one call would count earlier ones.
 */
const reported = vi.fn<(filter: MonitoringFilter) => void>()

/**
 * Feeds each reported filter back in. Its extra button replaces the filter from outside, as an
 * owner may.
 */
function Owner({ initial }: { initial: MonitoringFilter }) {
  const [filter, setFilter] = useState(initial)
  return (
    <>
      <MonitoringFilterBar
        filter={filter}
        onChanged={next => {
          reported(next)
          setFilter(next)
        }}
        kamarOptions={['Al-Fatih 1', 'Al-Fatih 2']}
        kelasOptions={['7A', '7B']}
        statusLabel="Status Sanksi"
        statusOptions={['Belum Disanksi', 'Sudah Disanksi']}
        accentColor="#BA1A1A"
      />
      <button type="button" onClick={() => setFilter(thisMonthFilter())}>
        Mulai lagi
      </button>
    </>
  )
}

// Otherwise a month could end between two taps.
const now = new Date('2026-03-12T09:00:00+07:00')
// Only `Date` is faked. Timers stay real, so that waiting and polling go on.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now }))
afterEach(() => void vi.useRealTimers())

/**
 * Worked out while the module loads, before the clock is faked, so the time has to be passed in.
 */
const initial = thisMonthFilter(toWib(now))
const openWith = (changes: Partial<MonitoringFilter> = {}) => {
  reported.mockClear()
  return renderInApp(<Owner initial={{ ...initial, ...changes }} />)
}
const button = (name: string) => page.getByRole('button', { name, exact: true })
const field = page.getByPlaceholder('Cari santri / NIS...')

test('a search is reported when it is submitted or cleared', async () => {
  await openWith()
  await field.fill('  ani ')
  expect(reported).not.toHaveBeenCalled()
  await userEvent.keyboard('{Enter}')
  // The spaces around "ani" are trimmed before it is reported, and a search counts as one active
  // filter.
  expect(reported).toHaveBeenLastCalledWith({ ...initial, search: 'ani' })
  await expect.element(button('Filter, 1 aktif')).toBeVisible()
  await button('Hapus pencarian').click()
  expect(reported).toHaveBeenLastCalledWith(initial)

  await field.fill('budi')
  await userEvent.keyboard('{Enter}')
  // The search goes from "budi" to empty without a tap in the field, which has to follow.
  await button('Mulai lagi').click()
  await expect.element(field).toHaveValue('')
})

test('the cross of a chip takes back that choice alone', async () => {
  await openWith({ kelas: '7A', status: 'Belum Disanksi' })
  await button('Hapus filter kelas 7A').click()
  expect(reported).toHaveBeenCalledExactlyOnceWith({ ...initial, status: 'Belum Disanksi' })
  await button('Filter, 1 aktif').click()
  // The sheet starts from the filter as the owner now holds it, so the class taken back on the bar
  // is gone here too.
  await expect.element(page.getByLabelText('Kelas')).toHaveDisplayValue('Semua Kelas')
})

test('the sheet changes the list only when it is applied', async () => {
  await openWith({ kamar: 'Al-Fatih 2', search: 'ani' })
  await button('Filter, 2 aktif').click()
  // Reset changes only the copy in the sheet, and Escape throws that copy away.
  await button('Reset').click()
  await userEvent.keyboard('{Escape}')
  await expect.element(button('Terapkan Filter')).not.toBeInTheDocument()
  expect(reported).not.toHaveBeenCalled()

  // With the sheet closed, this is the period button on the bar, which opens the sheet as well.
  await button('Bulan Ini').click()
  await page.getByLabelText('Kelas').selectOptions('7B')
  await page.getByLabelText('Kamar / Asrama').selectOptions('Semua Kamar')
  await button('Sudah Disanksi').click()
  // Status holds one value, so the second tap replaces the first.
  await button('Belum Disanksi').click()
  // The date field above bears the same name while no period is set. The chip comes after it.
  await button('Semua Tanggal').last().click()
  await button('Terapkan Filter').click()
  // The sheet has no field for the search, but its copy carries "ani" through.
  expect(reported).toHaveBeenCalledExactlyOnceWith({
    ...initial,
    dateFrom: null,
    dateTo: null,
    kelas: '7B',
    status: 'Belum Disanksi',
    search: 'ani',
  })
  await expect.element(button('Semua Waktu')).toBeVisible()
})

test('days come from the calendar', async () => {
  await openWith()
  await button('Filter').click()
  await page.getByRole('region', { name: 'Periode Tanggal' }).getByRole('button').first().click()
  // The spaces around the 3 keep days such as 13 and 23 from matching.
  await page.getByRole('button', { name: / 3 / }).first().click()
  await button('Simpan').click()
  await button('Terapkan Filter').click()
  // Polled, because the sheet hands its result over asynchronously. Until then there may be no
  // last call.
  await expect.poll(() => reported.mock.lastCall?.[0].dateTo?.day).toBe(3)
})
