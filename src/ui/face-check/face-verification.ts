import type { SantriModel } from '@/core/database'
import { type ScanFeedbackService, scanFeedbackServiceProvider } from '@/core/sounds'
import { type Container, Notifier } from '@/core/state'
import { FaceScan } from '../faces/scanner'
import { pageStackProvider } from '../pages'
import { showConfirmStudentSheet } from '../student-picker'

export interface FaceCheck {
  readonly title: string
  /** Without an expected student everybody who is recognised is accepted. */
  readonly expectedServerId?: string
  readonly expectedName?: string
  /** Asks once more before the page closes with the student. */
  readonly confirmSelection?: boolean
}

const plain = (text: string) => text.trim().toLowerCase()

export function isSelectedStudent(
  { serverId, nama }: Pick<SantriModel, 'serverId' | 'nama'>,
  { expectedServerId = '', expectedName = '' }: Pick<FaceCheck, 'expectedServerId' | 'expectedName'>,
): boolean {
  if (expectedServerId.trim()) return serverId.trim() === expectedServerId.trim()
  return !expectedName.trim() || plain(nama) === plain(expectedName)
}

/** Checks that the expected student stands before the camera. The state is the reason for a refusal, or null. */
export class FaceVerification extends Notifier<string | null> {
  readonly scan: FaceScan
  readonly #feedback: ScanFeedbackService
  readonly #pages = this.container.get(pageStackProvider.notifier)
  readonly #page = this.#pages.top
  #isBusy = false

  constructor(
    container: Container,
    private readonly check: FaceCheck,
  ) {
    super(container, null)
    this.#feedback = container.get(scanFeedbackServiceProvider)
    this.scan = new FaceScan(container, {
      isProcessing: () => this.#isBusy,
      onFaceResult: student => void this.#accept(student),
    })
  }

  closeMismatch(): void {
    this.state = null
  }

  async #accept(student: SantriModel): Promise<void> {
    if (this.#isBusy) return
    const { expectedName, confirmSelection } = this.check
    if (!isSelectedStudent(student, this.check)) {
      this.#feedback.playErrorFeedback()
      this.state = `Wajah tidak sesuai dengan ${expectedName || 'santri yang dipilih'} (terdeteksi: ${student.nama}).`
      return
    }
    this.#isBusy = true
    this.state = null
    this.#feedback.playSuccessFeedback()
    const isChosen =
      !confirmSelection || (await showConfirmStudentSheet(this.container, student, 'Batal, Scan Ulang'))
    // The page may have been left meanwhile, and another one must not close in its place.
    if (isChosen && this.#pages.top === this.#page) this.#pages.pop(student)
    else this.#isBusy = false
  }
}
