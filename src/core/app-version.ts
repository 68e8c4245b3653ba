import type { AppInfo } from '@/platform/app-info'
import { parseIntTrimmed } from './numbers'

/** Shown until the device has told which version is installed, and where it does not tell. */
export const fallbackVersion = { name: __APP_VERSION__, build: Number(__APP_BUILD__) }

/** The same in every version. */
const releaseTag = '18.12'
const labelOf = (name: string, build: number) => `v${name} (Build ${build} • ${releaseTag})`

export const fallbackVersionLabel = labelOf(fallbackVersion.name, fallbackVersion.build)

/** "1.0.6+31" and 31.9 are build 31. */
export function parseBuildNumber(value: unknown, fallback: number): number {
  if (typeof value === 'number') return Math.trunc(value)
  if (typeof value !== 'string') return fallback
  const build = value.slice(value.lastIndexOf('+') + 1).split('.', 1)[0] ?? ''
  return parseIntTrimmed(build) ?? fallback
}

/** The version's name without the build that may follow it after a "+". */
export const bareVersionName = (version: string): string => version.split('+', 1)[0]?.trim() ?? ''

export async function buildVersionLabel(appInfo: Pick<AppInfo, 'installed'>): Promise<string> {
  try {
    const { version, buildNumber } = await appInfo.installed()
    if (!version) return fallbackVersionLabel
    return labelOf(bareVersionName(version), parseBuildNumber(buildNumber, fallbackVersion.build))
  } catch {
    return fallbackVersionLabel
  }
}
