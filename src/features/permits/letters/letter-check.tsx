import { apiClientProvider } from '@/core/api/client'
import { platformProvider } from '@/core/device'
import { sessionScopeProvider } from '@/core/session/scope'
import { type Container, Notifier, notifierProvider } from '@/core/state'
import { overlaysProvider } from '@/ui/overlays'
import { CheckingDialog, CodeEntryDialog, RefusedLetterDialog } from './dialogs'
import { LetterSheet } from './LetterSheet'
import { checkLetter, type LetterOutcome } from './outcome'

interface LetterCheckState {
  /** Codes in view count only while scanning. */
  readonly stage: 'scanning' | 'typing' | 'checking' | 'answered'
}

/** After an answer was read, the phone still points at the same letter, which must not be checked again. */
const TURN_AWAY_MS = 2000

/** One letter at a time: from its code to what the school says of it, and back to scanning. */
export class LetterCheck extends Notifier<LetterCheckState> {
  #open = AbortSignal.abort()
  #last = { text: '', countsFrom: 0 }

  constructor(container: Container) {
    super(container, { stage: 'scanning' })
  }

  protected override start(watching: AbortSignal): void {
    this.#open = AbortSignal.any([watching, this.container.get(sessionScopeProvider).signal])
    this.state = { stage: 'scanning' }
  }

  onLetterBarcode(text: string): void {
    const isStillInView = text === this.#last.text && Date.now() < this.#last.countsFrom
    if (this.state.stage !== 'scanning' || isStillInView || !text.trim()) return
    void this.verifySuratCode(text)
  }

  async openManualCodeEntry(): Promise<void> {
    if (this.state.stage !== 'scanning') return
    this.state = { stage: 'typing' }
    const code = await this.#overlays.dialog<string>(close => <CodeEntryDialog close={close} />, {
      label: 'Input Kode Surat',
    })
    if (code) await this.verifySuratCode(code)
    else this.resumeLetterScan()
  }

  /** Scanning goes on afterwards, however the messages are closed. */
  async verifySuratCode(text: string): Promise<void> {
    this.state = { stage: 'checking' }
    this.#vibration.vibrate(25)
    const outcome = await this.#askWithProgress(text)
    if (outcome && !this.#open.aborted) {
      this.state = { stage: 'answered' }
      await this.#show(outcome)
    }
    this.#last = { text, countsFrom: Date.now() + TURN_AWAY_MS }
    this.resumeLetterScan()
  }

  resumeLetterScan(): void {
    this.state = { stage: 'scanning' }
  }

  /** Null when the dialog or the screen was closed, because nobody waits for the answer any more. */
  async #askWithProgress(text: string): Promise<LetterOutcome | null> {
    const leaving = new AbortController()
    const signal = AbortSignal.any([this.#open, leaving.signal])
    let closeDialog = () => {}
    const dialog = this.#overlays.dialog(
      close => {
        closeDialog = close
        return <CheckingDialog />
      },
      { label: 'Memverifikasi Surat...', dismissible: false },
    )
    void dialog.then(() => leaving.abort())
    signal.addEventListener('abort', closeDialog)
    const outcome = await checkLetter(this.container.get(apiClientProvider), text, signal)
    if (signal.aborted) return null
    closeDialog()
    return outcome
  }

  async #show(outcome: LetterOutcome): Promise<void> {
    if (outcome.kind === 'valid') {
      this.#vibration.vibrate(45)
      await this.#overlays.sheet(close => <LetterSheet letter={outcome.letter} close={close} />, {
        label: 'Surat resmi dan sah',
        dismissible: false,
      })
    } else {
      this.#vibration.vibrate(400)
      await this.#overlays.dialog(close => <RefusedLetterDialog {...outcome} close={close} />, {
        dismissible: false,
      })
    }
  }

  get #overlays() {
    return this.container.get(overlaysProvider.notifier)
  }

  get #vibration() {
    return this.container.get(platformProvider).vibration
  }
}

export const letterCheckProvider = notifierProvider((_watch, container) => new LetterCheck(container))
