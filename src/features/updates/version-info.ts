import { parseBuildNumber } from '@/core/app-version'

/** What the school says about the newest version. */
export interface AppVersionInfo {
  readonly versionName: string
  readonly buildNumber: number
  readonly minSupportedBuild: number
  readonly isForceUpdate: boolean
  readonly releaseNotes: string
  /** Empty when the document names none. */
  readonly downloadPageUrl: string
  readonly sizeMb: number | null
}

export type VersionDocument = Readonly<Record<string, unknown>>

export function readAppVersionInfo(document: VersionDocument): AppVersionInfo {
  const text = (value: unknown, fallback: string) =>
    value === undefined || value === null ? fallback : String(value)
  return {
    versionName: text(document.versionName ?? document.version, '1.0.0'),
    buildNumber: parseBuildNumber(document.buildNumber ?? document.build, 1),
    minSupportedBuild: parseBuildNumber(document.minSupportedBuild ?? document.minBuild, 1),
    isForceUpdate: document.isForceUpdate === true || document.required === true,
    releaseNotes: text(document.releaseNotes, ''),
    downloadPageUrl: text(document.downloadPageUrl ?? document.url, ''),
    sizeMb: parseSizeMb(document.sizeMb),
  }
}

/** "12.5 MB" is 12.5. */
export function parseSizeMb(value: unknown): number | null {
  if (typeof value === 'number') return value
  const number = typeof value === 'string' && /\d+(\.\d+)?/.exec(value)
  return number ? Number(number[0]) : null
}
