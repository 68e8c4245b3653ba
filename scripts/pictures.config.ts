import journeys from '../playwright.config'

/** The README's pictures are taken on the way of two journeys. */
export default { ...journeys, testDir: '../journeys', testMatch: 'pictures.ts' }
