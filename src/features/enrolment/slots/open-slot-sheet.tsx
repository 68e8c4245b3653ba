import type { SantriModel } from '@/core/database'
import type { Container } from '@/core/state'
import { overlaysProvider } from '@/ui/overlays'
import { pageStackProvider } from '@/ui/pages'
import type { EnrollmentCaptureResult } from '../camera/capture'
import { FaceEnrollmentCamera } from '../camera/FaceEnrollmentCamera'
import type { CameraSlot } from '../samples'
import { FaceSlotSheet } from './FaceSlotSheet'
import { FaceSlots } from './face-slots'

/** Shows a student's three photos until they are saved or left. */
export async function openFaceSlotSheet(container: Container, student: SantriModel): Promise<void> {
  const pages = container.get(pageStackProvider.notifier)
  const { top } = pages
  const slots = new FaceSlots(container, student)
  // A sheet would cover the camera's page, so it closes for the camera and opens again afterwards.
  while (pages.top === top) {
    const wanted = await container
      .get(overlaysProvider.notifier)
      .sheet<CameraSlot>(close => <FaceSlotSheet slots={slots} close={close} />, {
        label: `Face ID ${student.nama}`,
        dismissible: false,
      })
    if (!wanted) return
    const sample = await pages.pushContent<EnrollmentCaptureResult>(
      <FaceEnrollmentCamera student={student} slot={wanted} />,
    )
    if (sample) slots.fill(wanted, sample)
  }
}
