import { defineConfig } from '@playwright/test'
import { chromiumOptions } from './scripts/chromium.mjs'

export default defineConfig({
  testDir: 'journeys',
  fullyParallel: true,
  workers: 4,
  // A busy machine is slow, not wrong.
  timeout: 120_000,
  expect: { timeout: 20_000 },
  forbidOnly: !!process.env.CI,
  reporter: [['list']],
  use: {
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    // Animations would keep the processor busy with nothing that a journey looks at.
    contextOptions: { reducedMotion: 'reduce' },
    launchOptions: chromiumOptions(),
    trace: { mode: 'retain-on-failure', screenshots: false },
  },
})
