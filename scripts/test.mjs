import { installChromium, runNpm } from './install.mjs'

installChromium()

const checks = [
  ['Style and imports', 'biome', ['check', '--error-on-warnings', '.']],
  ['Types', 'tsc', ['--noEmit']],
  ['Rules and services', 'vitest', ['run', '--project', 'node'], { TZ: 'Asia/Jakarta' }],
  ['The same in another time zone', 'vitest', ['run', '--project', 'node'], { TZ: 'America/New_York' }],
  ['Pieces in a browser', 'vitest', ['run', '--project', 'browser']],
  ['Build', 'vite', ['build', '--logLevel', 'warn']],
  ['Journeys', 'playwright', ['test']],
]

for (const [title, tool, args, environment] of checks) {
  console.log(`\n── ${title}`)
  try {
    runNpm(['exec', '--no', '--', tool, ...args], environment)
  } catch {
    console.error(`\n${title}: failed`)
    process.exit(1)
  }
}
