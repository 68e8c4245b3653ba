import { expect, test, vi } from 'vitest'
import { apiClientProvider } from '@/core/api/client'
import { ApiException } from '@/core/api/contract'
import { platformProvider } from '@/core/device'
import { createContainer } from '@/core/state'
import { scriptedPlatform } from '@/platform/scripted'
import { CardCheck } from './card-check'

const merchant = { id: 'm1', merchantName: 'Kantin', merchantCategory: 'KANTIN', balance: 0 }

function openCheck(answer: () => unknown) {
  const device = scriptedPlatform()
  const container = createContainer(
    platformProvider.overrideWith(() => device),
    apiClientProvider.overrideWith(() => ({ apiPost: async () => answer() }) as never),
  )
  const check = new CardCheck(container, merchant)
  const leave = container.sub(check.stateAtom, () => {})
  const reads = () => vi.waitFor(() => expect(device.nfc.isReading).toBe(true))
  return { check, nfc: device.nfc, reads, leave }
}

test('one card is read at a time, and after a refusal the next one', async () => {
  const answers: unknown[] = [{ found: false }, { found: true, currentBalance: 5_000 }]
  const { check, nfc, reads, leave } = openCheck(() => answers.shift())
  await reads()
  nfc.tap(null)
  expect(check.state.status).toBe('scanning')
  nfc.tap('04AA')
  expect([check.state.status, nfc.isReading]).toEqual(['verifying', false])
  const message = 'Kartu tidak terdaftar / tidak aktif.'
  await vi.waitFor(() => expect(check.state).toEqual({ status: 'error', message }))

  void check.startKasirNfcScan()
  await reads()
  nfc.tap('04123456')
  const holder = { namaLengkap: 'Santri', nis: '', currentBalance: 5_000 }
  await vi.waitFor(() => expect(check.state).toEqual({ status: 'confirmed', cardUid: '04123456', holder }))
  void check.startKasirNfcScan()
  await reads()
  leave()
  expect(nfc.isReading).toBe(false)
})

test('a failed question is told apart from a refused card', async () => {
  const { check, nfc, reads } = openCheck(() => {
    throw new ApiException('Rusak.', 500)
  })
  await reads()
  nfc.tap('04AA')
  const message = 'Gagal verifikasi: Rusak.'
  await vi.waitFor(() => expect(check.state).toEqual({ status: 'error', message }))
})

test('a phone without NFC says so, and reads once it is switched on', async () => {
  const { check, nfc, reads } = openCheck(() => null)
  nfc.hasNfc = false
  void check.startKasirNfcScan()
  await vi.waitFor(() => expect(check.state.status).toBe('error'))
  nfc.hasNfc = true
  void check.startKasirNfcScan()
  await reads()
})
