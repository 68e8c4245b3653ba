import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { renderInApp } from '../testing'
import { ColorTag } from '.'

/** The brightness, from 0 to 1, of colours that are painted over one another. */
function lightOf(colours: string[]): number {
  const drawing = new OffscreenCanvas(1, 1).getContext('2d') as OffscreenCanvasRenderingContext2D
  for (const colour of colours) {
    drawing.fillStyle = colour
    drawing.fillRect(0, 0, 1, 1)
  }
  const [red = 0, green = 0, blue = 0] = [...drawing.getImageData(0, 0, 1, 1).data].map(
    part => (part / 255) ** 2.2,
  )
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}

test.each(['light', 'dark'] as const)('small text can be read on its own tint, %s', async brightness => {
  const colours = ['#FFB300', '#E65100', '#10B981', '#2563EB', '#E91E63', '#9E9E9E', '#105647']
  await renderInApp(
    colours.map(colour => <ColorTag key={colour} label={colour} color={colour} />),
    { brightness },
  )
  const panel = getComputedStyle(document.documentElement).getPropertyValue('--panel')
  for (const colour of colours) {
    const { color, backgroundColor } = getComputedStyle(page.getByText(colour).element())
    const [dark = 0, light = 0] = [lightOf([color]), lightOf([panel, backgroundColor])].sort((a, b) => a - b)
    expect((light + 0.05) / (dark + 0.05), colour).toBeGreaterThan(4.5)
  }
})
