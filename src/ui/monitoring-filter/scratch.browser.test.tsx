import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { WibTime } from '@/core/time'
import { renderInApp } from '../testing'
import { type MonitoringFilter, MonitoringFilterBar, thisMonthFilter } from '.'

const reported = vi.fn<(filter: MonitoringFilter) => void>()

function Owner({ initial }: { initial: MonitoringFilter }) {
  const [filter, setFilter] = useState(initial)
  return (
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
      kategoriLabel="Kategori Pelanggaran"
      kategoriOptions={['Ringan', 'Sedang', 'Berat']}
      accentColor="#BA1A1A"
    />
  )
}

const open = async (initial: Partial<MonitoringFilter> = {}) => {
  reported.mockClear()
  return renderInApp(<Owner initial={{ ...thisMonthFilter(), ...initial }} />)
}
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })

test('shots', async () => {
  for (const [w, h] of [
    [390, 844],
    [820, 1100],
  ] as const)
    for (const brightness of ['light', 'dark'] as const) {
      await page.viewport(w, h)
      const { show } = await renderInApp(
        <Owner
          initial={{ ...thisMonthFilter(), kamar: 'Al-Fatih 1', status: 'Belum Disanksi', kelas: '7A' }}
        />,
        { brightness },
      )
      await page.screenshot({ path: `/work/main/node_modules/.shots/bar-${w}-${brightness}.png` })
      await button('Filter, 3 aktif').click()
      await new Promise(r => setTimeout(r, 500))
      await page.screenshot({ path: `/work/main/node_modules/.shots/sheet-${w}-${brightness}.png` })
      await show(null)
      document.body.innerHTML = ''
    }
})
