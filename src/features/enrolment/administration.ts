import type { SantriModel } from '@/core/database'
import { faceTemplateSyncProvider, fetchFaceEngine } from '@/core/faces'
import { alwaysOnScreenWhile } from '@/core/screen'
import { sessionScopeProvider } from '@/core/session/scope'
import { type Container, Notifier, notifierProvider } from '@/core/state'
import { showFeedbackSnackBar } from '@/ui/feedback'
import { confirm } from '@/ui/overlays'
import { messageOf } from './message'
import { storeFace } from './store-face'

interface FaceAdministrationState {
  /** A student's face is being deleted. */
  readonly isDeleting: boolean
  /** How far the pull from the school is; null while none runs. */
  readonly pull: { readonly done: number; readonly total: number } | null
}

const PULL_EVERY_MS = 15 * 60_000

/** What staff do with the faces of all students: bringing them from the school, and deleting one. */
export class FaceAdministration extends Notifier<FaceAdministrationState> {
  readonly #session = this.container.get(sessionScopeProvider).signal

  constructor(container: Container) {
    super(container, { isDeleting: false, pull: null })
  }

  protected override start(watching: AbortSignal): void {
    alwaysOnScreenWhile(this.container, watching)
    fetchFaceEngine(this.container, watching)
    void this.#autoPullFaceDataIfDue()
  }

  /** `isAsked` means that somebody has pressed the button. Then everything is fetched, and the outcome is reported. */
  async pullFaceDataFromServer({ isAsked = true } = {}): Promise<void> {
    if (this.state.pull) return
    this.patch({ pull: { done: 0, total: 0 } })
    try {
      const count = await this.container.get(faceTemplateSyncProvider).syncAndExtractRemoteEmbeddings({
        full: isAsked,
        onProgress: (done, total) => this.patch({ pull: { done, total } }),
      })
      const outcome =
        count < 1
          ? 'Data biometrik & slot wajah santri sudah sesuai dengan server.'
          : `${count} data biometrik & slot wajah berhasil disinkronkan dari server.`
      if (isAsked) this.#tell(outcome)
    } catch (error) {
      console.warn(`⚠️ [FaceEnrollment] Gagal sinkronisasi data server: ${error}`)
      const failure = `Gagal memperbarui data dari server: ${messageOf(error)}`
      if (isAsked) this.#tell(failure, { isError: true })
    } finally {
      this.patch({ pull: null })
    }
  }

  async confirmAndDeleteFaceData(student: SantriModel): Promise<void> {
    const isConfirmed = await confirm(this.container, {
      title: 'Hapus Data Wajah?',
      text: `Data biometrik wajah untuk "${student.nama}" akan dihapus dari sistem absensi.`,
      confirm: 'Hapus',
      cancel: 'Batal',
      danger: true,
    })
    if (!isConfirmed || this.state.isDeleting) return
    this.patch({ isDeleting: true })
    const about = student.serverId
    try {
      await storeFace(this.container, student, { embedding: null, sampleCount: 0 }, null)
      this.#tell(`Data wajah ${student.nama} berhasil dihapus.`, { about })
    } catch (error) {
      const failure = `Gagal menghapus data wajah: ${messageOf(error)}`
      this.#tell(failure, { isError: true, about })
    } finally {
      this.patch({ isDeleting: false })
    }
  }

  /** The next person on this device is told nothing. */
  #tell(outcome: string, options?: { isError?: boolean; about?: string }): void {
    if (!this.#session.aborted) showFeedbackSnackBar(this.container, outcome, options)
  }

  async #autoPullFaceDataIfDue(): Promise<void> {
    const last = await this.container.get(faceTemplateSyncProvider).readLastFaceSyncAt()
    if (last && Date.now() - last.getTime() < PULL_EVERY_MS) return
    await this.pullFaceDataFromServer({ isAsked: false })
  }
}

export const faceAdministrationProvider = notifierProvider((watch, container) => {
  watch(sessionScopeProvider)
  return new FaceAdministration(container)
})
