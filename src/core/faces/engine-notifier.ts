import { platformProvider } from '@/core/device'
import { type Container, Notifier, notifierProvider } from '@/core/state'
import { faceTemplateSyncProvider } from './template-sync'

export interface FaceEngineState {
  readonly stage: 'loading' | 'ready' | 'failed'
  /** How much of the first download has come, from 0 to 1. */
  readonly progress: number
}

/** Why no face is found when its state is "failed". */
export const engineFailureText =
  'Sensor wajah belum dapat disiapkan. Periksa koneksi internet Anda. Jika tetap gagal, perbarui Chrome.'

const PAUSE_MS = 5000

/**
 * Keeps the face engine ready while a face screen is open, and tells the screen how far it is. It also fetches the
 * faces that were enrolled elsewhere.
 */
export class FaceEngineNotifier extends Notifier<FaceEngineState> {
  constructor(container: Container) {
    const { isOpen } = container.get(platformProvider).faceEngine
    super(container, { stage: isOpen ? 'ready' : 'loading', progress: 0 })
  }

  protected override start(watching: AbortSignal): void {
    const { faceEngine, lifecycle } = this.container.get(platformProvider)
    faceEngine.keepOpen(watching)
    if (!faceEngine.isOpen) this.state = { stage: 'loading', progress: 0 }
    void this.#open()
    this.#refreshFaces()
    lifecycle.watch(state => {
      if (state === 'resumed') this.#refreshFaces()
    }, watching)
    const again = setInterval(() => {
      // The engine may also break down while a desk is in use.
      const isBroken = this.state.stage === 'ready' && !faceEngine.isOpen
      if (isBroken || this.state.stage === 'failed') void this.#open()
    }, PAUSE_MS)
    watching.addEventListener('abort', () => clearInterval(again))
  }

  /** What "Coba Lagi" does. Never fails: the state tells. */
  async initFaceEngine(): Promise<void> {
    if (this.state.stage === 'failed') this.state = { stage: 'loading', progress: 0 }
    await this.#open()
  }

  #refreshFaces(): void {
    void this.container.get(faceTemplateSyncProvider).deltaFaceSyncIfDue()
  }

  async #open(): Promise<void> {
    try {
      const { faceEngine } = this.container.get(platformProvider)
      await faceEngine.open(progress => {
        this.state = { stage: 'loading', progress }
      })
      this.state = { stage: 'ready', progress: 1 }
    } catch (error) {
      console.warn(`⚠️ [FaceRecognition] Info: TFLite binary offline/fallback: ${error}`)
      this.patch({ stage: 'failed' })
    }
  }
}

/** For screens that lead to the camera: downloads the engine's files ahead, without starting it. */
export function fetchFaceEngine(container: Container, watching: AbortSignal): void {
  const { faceEngine } = container.get(platformProvider)
  const fetchFiles = () => {
    if (!watching.aborted) faceEngine.fetch().catch(() => setTimeout(fetchFiles, PAUSE_MS))
  }
  fetchFiles()
}

export const faceEngineProvider = notifierProvider((_watch, container) => new FaceEngineNotifier(container))
