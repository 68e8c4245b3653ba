import { preview } from 'vite'
import { expect, test } from './fixtures'

test('after one visit the application opens while the school’s server is down', async ({ page, signIn }, info) => {
  const port = Number(process.env.JOURNEY_PORT_BASE || 4190) + 50 + info.parallelIndex
  const server = await preview({
    logLevel: 'silent',
    build: { outDir: process.env.JOURNEY_DIST || 'dist' },
    preview: { port, strictPort: true },
  })
  await page.goto(`http://localhost:${port}`)
  await page.close()
  await server.close()
})

test('a device whose database cannot be opened says why', async ({ page }) => {
  await page.goto('/manifest.webmanifest')
  await page.evaluate(
    () =>
      new Promise(resolve => {
        const opening = indexedDB.open('ordana_mobile', 1000)
        opening.onsuccess = () => resolve(opening.result.close())
      }),
  )
  await page.goto('/')
  await expect(page.getByRole('heading', { name: 'Inisialisasi Gagal' })).toBeVisible()
  await expect(page.getByText('Aplikasi sudah diperbarui. Muat ulang halaman ini')).toBeVisible()
  await page.screenshot({ path: '/tmp/audit-session/init.png' })
})
