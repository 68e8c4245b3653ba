import { platformProvider } from '@/core/device'
import { type Container, Latest, Notifier, notifierProvider } from '@/core/state'
import type { CameraStream } from '@/platform/camera'

type Facing = CameraStream['facing']

export interface LiveCameraState {
  readonly stage: 'starting' | 'running' | 'failed'
  readonly camera: CameraStream | null
  readonly facing: Facing
  readonly isTorchOn: boolean
}

/** One camera with its switches. It runs while somebody watches, which `CameraPreview` does. */
export class LiveCamera extends Notifier<LiveCameraState> {
  #opening: Latest | null = null

  constructor(
    container: Container,
    facing: Facing,
    private readonly size: { readonly width?: number; readonly height?: number },
  ) {
    super(container, { stage: 'starting', camera: null, facing, isTorchOn: false })
  }

  protected override start(watching: AbortSignal): void {
    this.#opening = new Latest(watching)
    watching.addEventListener('abort', () =>
      this.patch({ stage: 'starting', camera: null, isTorchOn: false }),
    )
    void this.restart()
  }

  async restart(): Promise<void> {
    const turn = this.#opening?.next()
    if (!turn?.isCurrent) return
    this.patch({ stage: 'starting', camera: null, isTorchOn: false })
    const { facing } = this.state
    const { camera } = this.container.get(platformProvider)
    const opened = await camera.open({ facing, ...this.size, signal: turn.signal }).catch(() => null)
    if (turn.isCurrent) this.patch({ stage: opened ? 'running' : 'failed', camera: opened })
  }

  switchCamera(): void {
    if (this.state.stage === 'starting') return
    this.patch({ facing: this.state.facing === 'user' ? 'environment' : 'user' })
    void this.restart()
  }

  /** A light that does not obey stays shown as it was. */
  async toggleTorch(): Promise<void> {
    const { camera, isTorchOn } = this.state
    if (!camera?.hasTorch) return
    await camera.setTorch(!isTorchOn).then(
      () => this.state.camera === camera && this.patch({ isTorchOn: !isTorchOn }),
      () => undefined,
    )
  }
}

/** One for each screen: `useState(() => liveCamera('environment'))`. */
export const liveCamera = (facing: Facing, size: { width?: number; height?: number } = {}) =>
  notifierProvider((_watch, container) => new LiveCamera(container, facing, size))

export type LiveCameraProvider = ReturnType<typeof liveCamera>
