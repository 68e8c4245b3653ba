import { MINUTE } from '@/core/time'

/** How much mobile data this device may spend. */
export interface DataSaverSettings {
  /** Match faces on the device first. */
  readonly offlineFirstFace: boolean
  /** After a failed match on the device, one face may go to the online face service. */
  readonly allowOnlineFallback: boolean
  /** The same when several faces are scanned at once. */
  readonly allowMultiRemoteFallback: boolean
  /** Attach a small photo to attendance that a face recorded. */
  readonly uploadAuditSnapshot: boolean
  /** Download and keep students' photos on the scan screens. */
  readonly loadAvatarsOnScan: boolean
  /** 15, 30 or 60. */
  readonly masterSyncMinutes: number
}

export const defaultDataSaverSettings: DataSaverSettings = {
  offlineFirstFace: false,
  allowOnlineFallback: true,
  allowMultiRemoteFallback: true,
  uploadAuditSnapshot: false,
  loadAvatarsOnScan: true,
  masterSyncMinutes: 15,
}

/** Milliseconds between two automatic downloads of master data. */
export const syncIntervalOf = ({ masterSyncMinutes }: DataSaverSettings): number =>
  Math.min(60, Math.max(15, masterSyncMinutes)) * MINUTE
