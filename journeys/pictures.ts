/*
 * Brings the app to two screens and writes each as a framed WebP into the docs folder. Both tests
 * end in `take`, which captures the page in Node, sends the image back into the browser to be
 * drawn on a canvas, and returns the finished bytes to Node.
 */
import { writeFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { buildSchool } from '@school/school'
import { isSynced, minutesLater, openDesk, scan } from './everyday'
import { expect, morning, test } from './fixtures'

// The pictures at the top of the README: `npm run pictures` takes them anew.

test.describe('on a tablet', () => {
  test.use({ viewport: { width: 1024, height: 720 }, deviceScaleFactor: 1.5 })

  test('students pass the desk, card after card', async ({ page, signIn }) => {
    // Built here to learn which name belongs to which card.
    const { students } = buildSchool({ now: morning, students: 60 })
    await signIn('guru')
    await openDesk(page)
    // Reversed, so the first student is scanned last.
    for (const { card, name } of students.slice(0, 8).reverse()) {
      await scan(page, card)
      await expect(page.getByText(name).first()).toBeVisible()
      await page.clock.runFor(5000)
    }
    await minutesLater(page, () => expect(page.getByText('Semua terkirim')).toBeVisible())
    await take(page, 'tablet')
  })
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 375, height: 757 }, deviceScaleFactor: 2 })

  test('a father looks after his son', async ({ page, signIn }) => {
    await signIn('wali')
    await isSynced(page)
    await take(page, 'phone')
  })
})

/** Lays the screen into the dark frame of a device, and keeps it as WebP: a fifth of the same picture as PNG. */
async function take(page: Page, name: string) {
  // Text drawn before its font has loaded would be captured in a fallback font.
  await page.evaluate(() => document.fonts.ready)
  const screen = (await page.screenshot()).toString('base64')
  const picture = await page.evaluate(async screen => {
    const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${screen}`)).blob())
    const edge = 20
    // A phone 375 wide at scale 2 gives 750 pixels, and 790 with both edges.
    const canvas = new OffscreenCanvas(image.width + 2 * edge, image.height + 2 * edge)
    const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D
    context.fillStyle = '#1c2723'
    context.roundRect(0, 0, canvas.width, canvas.height, 3 * edge)
    context.fill()
    // Without a new path the outer frame would stay part of the clip, and the screen would keep
    // square corners.
    context.beginPath()
    context.roundRect(edge, edge, image.width, image.height, 2 * edge)
    context.clip()
    context.drawImage(image, edge, edge)
    const bytes = await (await canvas.convertToBlob({ type: 'image/webp', quality: 0.85 })).arrayBuffer()
    // Crosses to Node as plain numbers, which are turned into bytes again there.
    return [...new Uint8Array(bytes)]
  }, screen)
  writeFileSync(new URL(`../docs/${name}.webp`, import.meta.url), Uint8Array.from(picture))
}
