import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

/**
 * The browser for tests: CHROMIUM, or the first that stands on PATH, or Chrome where Windows and macOS keep it;
 * undefined when there is none.
 */
export function findChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  const names = ['chromium', 'chromium-browser', 'google-chrome']
  const folders = (process.env.PATH ?? '').split(delimiter)
  const programs = ['ProgramFiles', 'ProgramFiles(x86)', 'LOCALAPPDATA'].map(name => process.env[name] ?? '')
  return [
    ...names.flatMap(name => folders.map(folder => join(folder, name))),
    ...programs.map(folder => join(folder, 'Google/Chrome/Application/chrome.exe')),
    '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  ].find(isExecutable)
}

function isExecutable(file) {
  try {
    accessSync(file, constants.X_OK)
    return true
  } catch {
    return false
  }
}

/** How tests start Chromium. On machines without a screen, drawing by the processor alone is quicker. */
export const chromiumOptions = () => ({ executablePath: findChromium(), args: ['--disable-gpu'] })
