import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type ApiClient, apiClientProvider } from '@/core/api/client'
import { ApiException } from '@/core/api/contract'
import { platformProvider } from '@/core/device'
import { createContainer } from '@/core/state'
import { scriptedPlatform } from '@/platform/scripted'
import { AktivasiNotifier } from './aktivasi'

/** The screen with a server that gives these answers, one after another. */
function openScreen(answers: unknown[], { isDevelopment = false } = {}) {
  const apiPost = vi.fn(async (_path: string, _body: unknown) => {
    const answer = answers.shift()
    if (answer instanceof Error) throw answer
    return answer
  })
  const device = scriptedPlatform()
  const container = createContainer(
    platformProvider.overrideWith(() => device),
    apiClientProvider.overrideWith(() => ({ apiPost }) as unknown as ApiClient),
  )
  const aktivasi = new AktivasiNotifier(container, isDevelopment)
  const close = container.sub(aktivasi.stateAtom, () => {})
  aktivasi.edit({ phone: '081234567890' })
  return { aktivasi, apiPost, close }
}

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-03T09:00:00+07:00') }))
afterEach(() => void vi.useRealTimers())

test.each([
  [true, ['1', '2', '3', '4', '5', '6']],
  [false, ['', '', '', '', '', '']],
])('the code in the answer is for developers only (%s)', async (isDevelopment, otp) => {
  const { aktivasi } = openScreen([{ devOtp: 123456 }], { isDevelopment })
  await aktivasi.requestActivation()
  aktivasi.fillDevOtp()
  expect(aktivasi.state).toMatchObject({ step: 'otp', otp })
})

test('an answer without a token keeps the guardian at the step for the code', async () => {
  const { aktivasi } = openScreen([{}, { token: null }, { token: 'first' }, { token: 'second' }])
  await aktivasi.requestActivation()
  aktivasi.edit({ otp: [...'123456'] })
  await aktivasi.verifyOtp()
  expect(aktivasi.state).toMatchObject({
    step: 'otp',
    errorText: 'Kode OTP tidak valid atau sudah kedaluwarsa.',
  })
  await aktivasi.verifyOtp()
  aktivasi.goBackOneStep()
  await aktivasi.verifyOtp()
  expect(aktivasi.state).toMatchObject({ step: 'password', errorText: null, otpToken: 'second' })
})

const lost = new ApiException('Tidak dapat terhubung ke server.')
const isActive = new ApiException('Akun ini sudah aktif. Silakan masuk.', 409)
const wrong = new ApiException('Username atau password salah.', 401)
const opened = { token: 'a.b.c' }
const perhaps = 'Akun Anda mungkin sudah aktif. Tekan sekali lagi untuk memastikannya.'

test.each<[string, unknown[], object]>([
  ['lost, and the account opens', [lost, opened], { step: 'success' }],
  ['lost, and nobody knows', [lost, lost], { errorText: perhaps }],
  ['lost, and the school may still be at it', [lost, wrong], { errorText: perhaps }],
  ['"already active", by the request before', [isActive, opened], { step: 'success' }],
  [
    '"already active", with another password',
    [isActive, wrong],
    { errorText: expect.stringContaining('password yang Anda buat sebelumnya') },
  ],
  ['empty, and the account does not open', [null, wrong], { errorText: 'Gagal membuat password.' }],
  ['a refusal', [new ApiException('Ulangi dari awal.', 403)], { errorText: 'Ulangi dari awal.' }],
])('the answer to the last step is %s', async (_case, answers, outcome) => {
  const { aktivasi } = openScreen(answers)
  aktivasi.edit({ password: 'bismillah1', confirmation: 'bismillah1' })
  await aktivasi.createPassword()
  expect(aktivasi.state).toMatchObject({ busy: false, ...outcome })
  expect(answers).toEqual([])
})

test('a second press reports success if the request without an answer has activated the account', async () => {
  const { aktivasi } = openScreen([lost, lost, new ApiException('Ulangi dari awal.', 403), opened])
  aktivasi.edit({ password: 'bismillah1', confirmation: 'bismillah1' })
  await aktivasi.createPassword()
  await aktivasi.createPassword()
  expect(aktivasi.state.step).toBe('success')
})

test('the countdown keeps the time of a phone that slept', async () => {
  const { aktivasi, close } = openScreen([{}])
  await aktivasi.requestActivation()
  expect(aktivasi.state.resendSeconds).toBe(300)
  vi.advanceTimersByTime(1000)
  expect(aktivasi.state.resendSeconds).toBe(299)
  vi.setSystemTime(Date.now() + 240_000)
  vi.advanceTimersByTime(1000)
  expect(aktivasi.state.resendSeconds).toBe(58)
  close()
  expect(vi.getTimerCount()).toBe(0)
})

test('an answer after the screen was closed changes nothing', async () => {
  const { aktivasi, close } = openScreen([{}])
  const request = aktivasi.requestActivation()
  close()
  await request
  expect(aktivasi.state.step).toBe('phone')
  expect(vi.getTimerCount()).toBe(0)
})
