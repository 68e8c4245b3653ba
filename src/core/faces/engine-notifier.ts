import { platformProvider } from '@/core/device'
import { type Container, Notifier, notifierProvider } from '@/core/state'

export interface FaceEngineState {
  readonly stage: 'loading' | 'ready' | 'failed'
  /** How much of the first download has come, from 0 to 1. */
  readonly progress: number
}

const PAUSE_MS = 5000

/** Gets the face engine ready as long as a face screen is open, and tells the screen how far it is. */
export class FaceEngineNotifier extends Notifier<FaceEngineState> {
  constructor(container: Container) {
    const { isOpen } = container.get(platformProvider).faceEngine
    super(container, { stage: isOpen ? 'ready' : 'loading', progress: 0 })
  }

  protected override start(watching: AbortSignal): void {
    void this.#open()
    const again = setInterval(() => {
      if (this.state.stage === 'failed') void this.#open()
    }, PAUSE_MS)
    watching.addEventListener('abort', () => clearInterval(again))
  }

  /** What "Coba Lagi" does. Never fails: the state tells. */
  async initFaceEngine(): Promise<void> {
    if (this.state.stage === 'failed') this.state = { stage: 'loading', progress: 0 }
    await this.#open()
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

export const faceEngineProvider = notifierProvider((_watch, container) => new FaceEngineNotifier(container))
