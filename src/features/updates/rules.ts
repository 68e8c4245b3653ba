/*
 * Decides whether a check comes too soon, which version counts as installed, and whether an
 * offered one is newer or mandatory. The functions keep no state and do not read the clock: the
 * caller passes the time and remembers the last check and the snooze.
 */
import { bareVersionName, fallbackVersion, parseBuildNumber } from '@/core/app-version'
import type { AppVersionInfo } from './version-info'

export interface InstalledVersion {
  readonly currentVersion: string
  readonly currentBuild: number
}

const throttleMs = 30 * 60_000
export const snoozeMs = 24 * 3_600_000

/** Returning to the application checks for updates only now and then. */
export function isTooSoon(now: number, lastCheckAt: number | null, snoozeUntil: number | null): boolean {
  // Both limits are exclusive: 29 minutes after a check is too soon, exactly 30 is not.
  return (
    (lastCheckAt !== null && now - lastCheckAt < throttleMs) || (snoozeUntil !== null && now < snoozeUntil)
  )
}

/**
 * The build comes from buildNumber, else from behind the "+" in the version, else from the
 * fallback: "1.0.7+42" with "0" gives 42.
 */
export function installedVersion(version: string, buildNumber: string): InstalledVersion {
  const build = parseBuildNumber(buildNumber, 0)
  const buildInName = version.includes('+') ? version : undefined
  return {
    currentVersion: version ? bareVersionName(version) : fallbackVersion.name,
    currentBuild: build > 0 ? build : parseBuildNumber(buildInName, fallbackVersion.build),
  }
}

/** The build decides; the name counts only between equal builds. */
export function isNewerVersion({ currentBuild, currentVersion }: InstalledVersion, offered: AppVersionInfo) {
  if (offered.buildNumber !== currentBuild) return offered.buildNumber > currentBuild
  return compareVersionNames(bareVersionName(offered.versionName), bareVersionName(currentVersion)) > 0
}

/**
 * Does not ask whether the offer is newer, so the caller has to test that as well.
 */
export function isMandatory({ currentBuild }: InstalledVersion, offered: AppVersionInfo): boolean {
  return currentBuild < offered.minSupportedBuild || offered.isForceUpdate
}

/** 1, -1 or 0. Everything but digits and dots is left out: "v1.3-beta" is 1.3, and 1.2 equals 1.2.0. */
export function compareVersionNames(a: string, b: string): number {
  // An empty part becomes 0, so an empty name compares like "0".
  const [left, right] = [a, b].map(name =>
    name
      .replace(/[^\d.]/g, '')
      .split('.')
      .map(Number),
  ) as [number[], number[]]
  for (let position = 0; position < Math.max(left.length, right.length); position++) {
    // A missing part counts as 0. For 1.0.10 against 1.0.9 the first two parts are equal, and 10
    // against 9 gives 1.
    const difference = Math.sign((left[position] ?? 0) - (right[position] ?? 0))
    if (difference !== 0) return difference
  }
  return 0
}
