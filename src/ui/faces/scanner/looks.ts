import { faceColours } from '../colours'
import type { FaceGuideState, FaceScanState } from './face-scan'

export const colourOf: Readonly<Record<FaceGuideState, string>> = {
  standby: faceColours.looking,
  analyzing: '#FFB300',
  success: faceColours.good,
  unmatched: '#FF1744',
  cooldown: faceColours.good,
}

export function textOf({ guideState, guideMessage, matchedName }: FaceScanState): string {
  switch (guideState) {
    case 'standby':
      return guideMessage ?? 'Posisikan wajah Anda tepat di dalam garis oval'
    case 'analyzing':
      return guideMessage ?? 'Menganalisis biometrik wajah santri...'
    case 'success':
      return `Wajah Terverifikasi: ${matchedName ?? 'Santri'}`
    case 'unmatched':
      return guideMessage ?? 'Wajah tidak dikenali atau belum terdaftar'
    case 'cooldown':
      return matchedName
        ? `✓ ${matchedName} Terverifikasi`
        : 'Presensi Berhasil! Siap untuk santri berikutnya...'
  }
}
