import journeys from '../playwright.config'

/** The README's pictures are taken during two journeys. */
export default { ...journeys, testDir: '../journeys', testMatch: 'pictures.ts' }
