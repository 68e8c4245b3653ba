import { expect, test, vi } from 'vitest'
import { browserScreen } from './screen'

test('a browser that can neither fill nor turn the screen, as on an iPhone, stops nobody', async () => {
  vi.stubGlobal('document', { documentElement: {}, addEventListener: () => {} })
  vi.stubGlobal('screen', {})
  const screen = browserScreen()
  for (const on of [true, false]) {
    await expect(screen.setFullScreen(on)).resolves.toBeUndefined()
    await expect(screen.setLandscape(on)).resolves.toBeUndefined()
  }
  vi.unstubAllGlobals()
})
