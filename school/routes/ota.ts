import { Hono } from 'hono'
import release from '../../package.json'
import type { Routes, SchoolEnv } from '../http'

/** The newest version is the one that this checkout builds. */
export const ota: Routes = () =>
  new Hono<SchoolEnv>().get('/ota/version', c =>
    c.json({
      versionName: release.version,
      buildNumber: release.buildNumber,
      minSupportedBuild: 1,
      isForceUpdate: false,
      releaseNotes: '',
    }),
  )
