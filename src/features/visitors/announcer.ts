import { apiClientProvider } from '@/core/api/client'
import { loadFailureText } from '@/core/api/school-records'
import { platformProvider } from '@/core/device'
import { type Container, Latest, Notifier } from '@/core/state'
import { showVisitDeskSnackBar } from './messages'

const VOICE = 'announcement'

/** The three texts of which the school makes a spoken call. */
export interface Announcement {
  readonly namaSantri: string
  readonly namaKamar: string
  readonly alamat: string
}

/** The desk's loudspeaker: the school speaks, this device plays it. The state tells whether it is to be heard. */
export class Announcer extends Notifier<boolean> {
  #calls = new Latest()
  /** False once the newest call was given up. */
  #isWanted = false

  constructor(container: Container) {
    super(container, false)
  }

  protected override start(watching: AbortSignal): void {
    this.#calls = new Latest(watching)
    watching.addEventListener('abort', () => this.stop())
  }

  /**
   * Gives the reason when there is nothing to be heard. Of two calls at once only the newer one counts, and
   * somebody has to repeat the older one.
   */
  async announce(announcement: Announcement): Promise<string | null> {
    const turn = this.#calls.next()
    const whyVoid = () => (this.#isWanted ? 'Didahului panggilan yang lebih baru.' : null)
    this.#isWanted = true
    try {
      const audio = await this.container
        .get(apiClientProvider)
        .apiPost('visitor-logs/tts/synthesize', announcement, {
          headers: { Accept: 'audio/mpeg' },
          responseType: 'bytes',
        })
      if (!turn.isCurrent) return whyVoid()
      if (!(audio instanceof Blob) || audio.size === 0) return 'Server tidak mengirim suara.'
      this.playAnnouncementAudio(audio)
      return null
    } catch (error) {
      return turn.isCurrent ? loadFailureText(error) : whyVoid()
    }
  }

  playAnnouncementAudio(audio: Blob): void {
    this.state = true
    this.container.get(platformProvider).sound.play(audio, {
      voice: VOICE,
      ended: failure => {
        this.state = false
        if (failure) {
          showVisitDeskSnackBar(this.container, `Gagal memutar audio panggilan: ${failure.message}`)
        }
      },
    })
  }

  /** Silences what is to be heard now; a call that is still on its way will be. */
  stop(): void {
    this.container.get(platformProvider).sound.stop(VOICE)
    this.state = false
  }

  /** Nobody is to be called any more. */
  cancel(): void {
    this.#calls.cancel()
    this.#isWanted = false
    this.stop()
  }
}
