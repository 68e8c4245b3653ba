import { readdirSync } from 'node:fs'
import { expect, test } from 'vitest'

// Apache has addresses of its own. One missing file, and no device keeps the app for offline use.
test('an Apache as it comes serves every file', () => {
  const taken = ['cgi-bin', 'error', 'icons', 'manual', 'server-status']
  expect(readdirSync('public').filter(name => taken.includes(name))).toEqual([])
})
