import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { apiClientProvider } from '@/core/api/client'
import { ApiException } from '@/core/api/contract'
import { sessionScopeProvider } from '@/core/session/scope'
import { pageStackProvider, routeTableProvider } from '../pages'
import { renderInApp } from '../testing'
import { PortalDrawer, RefreshProgress, StudentHeader } from '.'

const children = [
  { id: 1, nama_lengkap: 'Ahmad Fauzan' },
  { id: 2, namaLengkap: 'Aisyah Putri' },
]

async function openDrawer() {
  const school = {
    answer: async (siswaId = '1'): Promise<unknown> => ({
      success: true,
      hasData: true,
      daftarAnak: children,
      data: { profil: { id: siswaId }, kesehatan: siswaId === '2' ? [{}, {}] : null },
    }),
  }
  const apiGet = (_path: string, { queryParameters }: { queryParameters: { siswa_id: string | null } }) =>
    school.answer(queryParameters.siswa_id ?? undefined)
  const close = vi.fn()
  const { container, show } = await renderInApp(null, {
    overrides: [
      apiClientProvider.overrideWith(() => ({ apiGet }) as never),
      routeTableProvider.overrideWith(() => ({
        build: () => ({ inShell: true, content: null }),
        has: path => path === '/riwayat_sakit',
        allows: () => true,
        redirect: () => null,
        notFound: null,
      })),
    ],
  })
  container.get(sessionScopeProvider.notifier).open('user-wali', 'wali_santri')
  return { container, school, close, show, open: () => show(<PortalDrawer open onClose={close} />) }
}

const entry = (name: string) => page.getByRole('button', { name })

test('a guardian changes to the other child and goes to what is recorded', async () => {
  const { container, close, open } = await openDrawer()
  await open()
  await expect.element(entry('Riwayat Kesehatan 0')).toBeVisible()
  await page.getByRole('combobox', { name: 'Pilih Anak' }).click()
  await page.getByRole('option', { name: 'Aisyah Putri' }).click()
  await entry('Riwayat Kesehatan 2').click()
  expect(close).toHaveBeenCalledOnce()
  await vi.waitFor(() => expect(container.get(pageStackProvider).pages.at(-1)?.path).toBe('/riwayat_sakit'))

  await entry('Beasiswa').click()
  await expect.element(page.getByText('Beasiswa dalam tahap pengembangan.')).toBeVisible()
})

test('a guardian gets away from a child whom the school refuses', async () => {
  const { school, open } = await openDrawer()
  const { answer } = school
  school.answer = async siswaId => {
    if (siswaId === '2') throw new ApiException('Santri ini tidak terhubung dengan akun Anda.', 403)
    return answer(siswaId)
  }
  await open()
  const childSwitch = page.getByRole('combobox', { name: 'Pilih Anak' })
  await childSwitch.click()
  await page.getByRole('option', { name: 'Aisyah Putri' }).click()
  await expect.element(page.getByText('Santri ini tidak terhubung dengan akun Anda.')).toBeVisible()
  await childSwitch.click()
  await page.getByRole('option', { name: 'Ahmad Fauzan' }).click()
  await expect.element(entry('Riwayat Kesehatan 0')).toBeVisible()
})

test('a failed load says so and can be tried again; the back gesture closes', async () => {
  const { school, close, open } = await openDrawer()
  const { answer } = school
  school.answer = async () => {
    throw new ApiException('Tidak dapat terhubung ke server.')
  }
  await open()
  await expect.element(page.getByText('Tidak dapat terhubung ke server.')).toBeVisible()
  school.answer = answer
  await page.getByRole('button', { name: 'Coba Lagi' }).click()
  await expect.element(entry('Data Pribadi')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  expect(close).toHaveBeenCalled()
})

test('with large text a guardian still reads which child it is', async () => {
  const { show } = await openDrawer()
  await show(
    <div style={{ width: 156 }}>
      <RefreshProgress />
      <StudentHeader bundle={null} />
    </div>,
  )
  const name = page.getByRole('combobox', { name: 'Pilih Anak' }).getByText('Ahmad Fauzan')
  await expect.element(name).toBeVisible()
  const { scrollWidth, clientWidth } = name.element()
  expect(scrollWidth).toBe(clientWidth)
})
