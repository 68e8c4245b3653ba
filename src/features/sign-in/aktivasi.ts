import { opensAccount } from '@/core/account/sign-in'
import { apiClientProvider } from '@/core/api/client'
import { ApiException, apiErrorText, isRefusal, mayHaveHappened } from '@/core/api/contract'
import { isJsonMap, type JsonMap } from '@/core/json'
import { secureScreenWhile } from '@/core/screen'
import { type Container, Notifier } from '@/core/state'
import { canActivate, fillDigits, otpLength, phoneProblem } from './activation-rules'

export type AktivasiStep = 'phone' | 'otp' | 'password' | 'success'

interface AktivasiState {
  readonly step: AktivasiStep
  readonly busy: boolean
  readonly errorText: string | null
  readonly phone: string
  readonly otp: readonly string[]
  /** The code as a development server tells it. */
  readonly devOtp: string | null
  /** Proves to the school that the code was right. */
  readonly otpToken: string | null
  readonly resendSeconds: number
  readonly password: string
  readonly confirmation: string
}

const purpose = 'ACCOUNT_ACTIVATION'
const resendAfterSeconds = 300

const activeText =
  'Akun ini sudah aktif dengan password yang Anda buat sebelumnya. Silakan masuk dengan password itu.'
const perhapsActiveText = 'Akun Anda mungkin sudah aktif. Tekan sekali lagi untuk memastikannya.'

type Change = Partial<AktivasiState>

const wordsOf = (error: unknown) => apiErrorText(error).replaceAll('Exception: ', '')

/** One guardian's way from a phone number to an account; nothing of it stays on the device. */
export class AktivasiNotifier extends Notifier<AktivasiState> {
  #closed: AbortSignal | null = null
  #countdown: ReturnType<typeof setInterval> | undefined
  /** The last step got no answer, so the account may be active already. */
  #mayBeActive = false

  constructor(
    container: Container,
    private readonly isDevelopment: boolean = import.meta.env.DEV,
  ) {
    super(container, {
      step: 'phone',
      busy: false,
      errorText: null,
      phone: '',
      otp: Array(otpLength).fill(''),
      devOtp: null,
      otpToken: null,
      resendSeconds: 0,
      password: '',
      confirmation: '',
    })
  }

  protected override start(watching: AbortSignal): void {
    this.#closed = watching
    secureScreenWhile(this.container, watching)
    watching.addEventListener('abort', () => clearInterval(this.#countdown))
  }

  edit(fields: Partial<Pick<AktivasiState, 'phone' | 'otp' | 'password' | 'confirmation'>>): void {
    this.patch(fields)
  }

  async requestActivation(): Promise<void> {
    const { phone } = this.state
    const errorText = phoneProblem(phone)
    if (errorText) return this.patch({ errorText })
    await this.#ask('request-activation', { phone }, answer => {
      if (!answer) return { errorText: 'Gagal mengirim OTP. Pastikan nomor HP terdaftar.' }
      this.startResendCountdown()
      const code = this.isDevelopment ? (answer.devOtp ?? null) : null
      return { step: 'otp', ...(code !== null && { devOtp: String(code) }) }
    })
  }

  async verifyOtp(): Promise<void> {
    const { phone, otp } = this.state
    const otpCode = otp.join('')
    if (otpCode.length !== otpLength) return this.patch({ errorText: 'Kode OTP harus 6 digit lengkap.' })
    await this.#ask('verify-otp', { phone, otpCode, purpose }, answer => {
      const token = answer?.token ?? null
      return token === null
        ? { errorText: 'Kode OTP tidak valid atau sudah kedaluwarsa.' }
        : { step: 'password', otpToken: String(token) }
    })
  }

  async createPassword(): Promise<void> {
    const { phone, otpToken, password: newPassword } = this.state
    if (!canActivate(this.state)) return
    await this.#ask(
      'create-password',
      { phone, otpToken, newPassword, purpose },
      async answer => (answer ? { step: 'success' } : this.#lookIfActive('Gagal membuat password.')),
      async error => {
        // Activation works only once: "already active" may be due to an earlier request whose answer was lost.
        const isActive = error instanceof ApiException && error.statusCode === 409
        if (isActive) return this.#lookIfActive(activeText)
        // The request whose answer was lost may have used up the code.
        if (this.#mayBeActive && isRefusal(error)) return this.#lookIfActive(wordsOf(error))
        this.#mayBeActive ||= mayHaveHappened(error)
        return mayHaveHappened(error) ? this.#lookIfActive(perhapsActiveText) : null
      },
    )
  }

  /** Signs in with the typed password to see whether the account is active. `refused` is shown if it is not. */
  async #lookIfActive(refused: string): Promise<Change> {
    const { phone, password } = this.state
    const opens = await opensAccount(this.container.get(apiClientProvider), phone, password)
    return opens ? { step: 'success' } : { errorText: opens === null ? perhapsActiveText : refused }
  }

  startResendCountdown(): void {
    clearInterval(this.#countdown)
    // A phone that sleeps between two ticks must not stretch the five minutes.
    const end = Date.now() + resendAfterSeconds * 1000
    this.patch({ resendSeconds: resendAfterSeconds })
    this.#countdown = setInterval(() => {
      const resendSeconds = Math.max(0, Math.round((end - Date.now()) / 1000))
      if (resendSeconds === 0) clearInterval(this.#countdown)
      this.patch({ resendSeconds })
    }, 1000)
  }

  fillDevOtp(): void {
    if (this.state.devOtp) this.patch({ otp: fillDigits(this.state.otp, 0, this.state.devOtp) })
  }

  /** False on the first and the last step, where going back leaves the page. */
  goBackOneStep(): boolean {
    const before = { phone: null, otp: 'phone', password: 'otp', success: null } as const
    const step = before[this.state.step]
    if (step) this.patch({ step })
    return step !== null
  }

  /**
   * Passes on null for an answer that is no object. After an error `inDoubt` may decide what to show; otherwise the
   * error's own text is shown.
   */
  async #ask(
    what: string,
    body: JsonMap,
    outcome: (answer: JsonMap | null) => Change | Promise<Change>,
    inDoubt = async (_error: unknown): Promise<Change | null> => null,
  ): Promise<void> {
    this.patch({ busy: true, errorText: null })
    const api = this.container.get(apiClientProvider)
    const change = await api.apiPost(`auth/${what}`, body, { requiresAuth: false, mayBeEmpty: true }).then(
      answer => (this.#closed?.aborted ? {} : outcome(isJsonMap(answer) ? answer : null)),
      async error => (await inDoubt(error)) ?? { errorText: wordsOf(error) },
    )
    if (!this.#closed?.aborted) this.patch({ ...change, busy: false })
  }
}
