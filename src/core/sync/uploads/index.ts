import type { Tabs } from '@/platform/tabs'
import { queueAbsensiUpload } from './absensi'
import type { UploadContext } from './channel'
import { uploadScreenTimeLogs } from './screen-time'
import {
  uploadActivityLogs,
  uploadAttendances,
  uploadExitPermits,
  uploadGuests,
  uploadPatrols,
  uploadViolations,
} from './tables'

export { queueAbsensiUpload, uploadAbsensi } from './absensi'
export type { UploadContext } from './channel'
export { getPendingFaceEmbeddings, parseEmbeddingForUpload, uploadPendingFaceEmbeddings } from './faces'
export { getUnsyncedScreenTimeLogs, uploadScreenTimeLogs } from './screen-time'

/** Guards and administrators; `role` may name the institution too ("admin_lembaga"). */
const hasScreenTime = (role: string) => role === 'satpam' || role.includes('admin')

/**
 * Sends everything that waits, and rejects only when the database cannot be read. Students' attendance and
 * violations go last: they are many, and they carry photos.
 */
export async function uploadPendingRecords(
  tabs: Tabs,
  context: UploadContext,
  { userId, role }: { userId: string; role: string },
): Promise<void> {
  const tables = [uploadAttendances, uploadPatrols, uploadActivityLogs, uploadGuests, uploadExitPermits]
  const uploads = tables.map(upload => upload(context))
  if (hasScreenTime(role)) uploads.push(uploadScreenTimeLogs(context, userId))
  const outcomes = await Promise.allSettled(uploads)
  const failure = outcomes.find(outcome => outcome.status === 'rejected')
  if (failure) throw failure.reason

  await queueAbsensiUpload(tabs, context)
  await uploadViolations(context)
}
