import { execFileSync } from 'node:child_process'
import { statSync } from 'node:fs'
import { findChromium } from './chromium.mjs'

const modified = file =>
  statSync(new URL(`../${file}`, import.meta.url), { throwIfNoEntry: false })?.mtimeMs ?? 0

export function run(command, args, environment = {}) {
  execFileSync(command, args, {
    cwd: new URL('..', import.meta.url),
    stdio: 'inherit',
    env: { ...process.env, ...environment },
  })
}

/** On Windows `npm` and `npx` run only in a shell, so this runs the program behind them, as npm has named it. */
export const runNpm = (args, environment) =>
  run(process.execPath, [process.env.npm_execpath, ...args], environment)

export function fail(sentence) {
  console.error(`\n${sentence}`)
  process.exit(1)
}

/**
 * Installs the packages on a fresh clone, and again when their list has changed. Without a network the old ones stay
 * whole: `npm ci` would remove them first.
 */
export function installPackages() {
  if (modified('node_modules/.package-lock.json') >= modified('package-lock.json')) return
  console.log('Installing packages…')
  try {
    const quiet = ['--no-audit', '--no-fund', '--loglevel=error']
    // Left to itself, npm waits five minutes for a network that isn't there.
    const patience = ['--fetch-retry-mintimeout=1000', '--fetch-retry-maxtimeout=5000']
    runNpm(['install', '--no-save', '--prefer-offline', ...quiet, ...patience])
  } catch {
    fail('The packages could not be installed. What was there before still is.')
  }
}

/** The tests drive a real browser; Debian's Chromium serves when there is none. */
export function installChromium() {
  if (findChromium()) return
  if (process.getuid?.() !== 0) {
    throw new Error(
      'No Chromium found. Install one (Debian: sudo apt-get install chromium) or name it in CHROMIUM.',
    )
  }
  // Of two at once the second would be refused, so it waits for the first.
  const aptGet = (...args) =>
    run('flock', ['/var/lib/apt', 'apt-get', ...args], { DEBIAN_FRONTEND: 'noninteractive' })
  aptGet('update', '-qq')
  aptGet('install', '-y', '-qq', '--no-install-recommends', 'chromium')
}
