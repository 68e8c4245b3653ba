import { BagianPortal } from '@/core/portal'
import { StudentAttendanceHistoryScreen } from './attendance/StudentAttendanceHistoryScreen'
import { SectionScreen } from './sections/SectionScreen'

const isSection = (name: string): name is BagianPortal => Object.hasOwn(BagianPortal, name)

/** One section of what the school records about a student; without a known name the personal data. */
export function PortalSantriScreen({ bagian }: { bagian: string | null }) {
  const section = isSection(bagian ?? '') ? (bagian as BagianPortal) : 'pribadi'
  return section === 'absensi' ? <StudentAttendanceHistoryScreen /> : <SectionScreen section={section} />
}
