/*
 * Checks the update rules with tables of cases, most of them against one installed version. The
 * documents go through readAppVersionInfo first, so the tables also fix which field names and
 * kinds of value are understood. Times are offsets from one fixed moment, which makes the results
 * independent of the clock.
 */
import { describe, expect, test } from 'vitest'
import { compareVersionNames, installedVersion, isMandatory, isNewerVersion, isTooSoon } from './rules'
import { readAppVersionInfo } from './version-info'

/**
 * The same values are expected below from a device that tells nothing.
 */
const installed = { currentVersion: '1.0.5', currentBuild: 30 }

// Parts count as numbers, so 1.9 is below 1.10, and an empty name equals 0.
test.each([
  ['1.0.10', '1.0.9', 1],
  ['1.2', '1.2.0', 0],
  ['v1.3-beta', '1.2.9', 1],
  ['1.9', '1.10', -1],
  ['', '0', 0],
])('%s against %s is %i', (a, b, expected) => {
  expect(compareVersionNames(a, b)).toBe(expected)
})

// Build 29 loses even under the name 2.0.0. With equal builds the name 1.0.6 wins, and "+99"
// behind a name does not count beside a given build.
test.each([
  [{ versionName: '1.0.6', buildNumber: 31 }, true],
  [{ versionName: '2.0.0', buildNumber: 29 }, false],
  [{ version: '1.0.6+30', build: '30' }, true],
  [{ versionName: '1.0.5+99', buildNumber: 30 }, false],
  [{ buildNumber: '1.0.6+31' }, true],
  [{ buildNumber: 31.9 }, true],
  [{ buildNumber: 'abc' }, false],
  [{}, false],
])('%j is newer than build 30: %s', (document, expected) => {
  expect(isNewerVersion(installed, readAppVersionInfo(document))).toBe(expected)
})

// The lowest supported build is itself still supported, and the text "true" does not force
// anything.
test.each([
  [{ minSupportedBuild: 31 }, true],
  [{ minBuild: '30' }, false],
  [{ required: true }, true],
  [{ isForceUpdate: 'true' }, false],
])('%j must be installed: %s', (document, expected) => {
  expect(isMandatory(installed, readAppVersionInfo(document))).toBe(expected)
})

// A build told separately goes before the one in the name, but "0" counts as not told.
test.each([
  ['1.0.7+42', '0', { currentVersion: '1.0.7', currentBuild: 42 }],
  ['1.0.7', '', { currentVersion: '1.0.7', currentBuild: 30 }],
  ['1.0.7+42', '43', { currentVersion: '1.0.7', currentBuild: 43 }],
  ['', '', { currentVersion: '1.0.5', currentBuild: 30 }],
])('a device that tells version "%s" and build "%s"', (version, build, expected) => {
  expect(installedVersion(version, build)).toEqual(expected)
})

test.each([
  ['12.5 MB', 12.5],
  [3, 3],
  ['kecil', null],
  [undefined, null],
])('a size of %s is %s', (sizeMb, expected) => {
  expect(readAppVersionInfo({ sizeMb }).sizeMb).toBe(expected)
})

describe('coming back to the application', () => {
  const minute = 60_000
  test.each([
    ['the first time', null, null, false],
    ['29 minutes after a check', -29 * minute, null, true],
    ['30 minutes after a check', -30 * minute, null, false],
    ['within a day after "Tutup"', -40 * minute, 1, true],
    ['a day after "Tutup"', -40 * minute, 0, false],
  ])('%s', (_when, lastCheck, snoozeEnd, tooSoon) => {
    const now = Date.parse('2026-03-03T09:00:00+07:00')
    // A snooze end of 1 lies a millisecond ahead and still holds; 0 is the end itself and no
    // longer does. Both cases use a check 40 minutes old, so that the snooze alone decides.
    const at = (offset: number | null) => (offset === null ? null : now + offset)
    expect(isTooSoon(now, at(lastCheck), at(snoozeEnd))).toBe(tooSoon)
  })
})
