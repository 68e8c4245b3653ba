import { expect, test, vi } from 'vitest'
import { apiClientProvider } from '@/core/api/client'
import { ApiException } from '@/core/api/contract'
import { platformProvider } from '@/core/device'
import { sessionScopeProvider } from '@/core/session/scope'
import { createContainer } from '@/core/state'
import { scriptedPlatform } from '@/platform/scripted'
import { snackbarsProvider } from '@/ui/overlays'
import { pageStackProvider } from '@/ui/pages'
import { candidateSearchProvider } from './candidate-search'
import { boyongHistoryProvider } from './history'
import { readDetail } from './records'
import { BoyongRepository, boyongErrorText } from './repository'
import { boyongSubmissionsProvider, withdrawalsProvider } from './withdrawals'

test.each([
  [new TypeError('x'), 'Terjadi kesalahan. Coba lagi.'],
  [new ApiException('offline'), 'Butuh koneksi internet.'],
  [
    new ApiException('Cannot GET /boyong', 404),
    'Fitur boyong belum aktif di server. Hubungi admin untuk memperbarui server.',
  ],
  [new ApiException('Santri tidak ditemukan.', 404), 'Santri tidak ditemukan.'],
  [new ApiException('Tidak.', 403), 'Hanya Ketua Yayasan yang dapat mengajukan boyong.'],
  [new ApiException(' ', 500), 'Terjadi kesalahan. Coba lagi.'],
])('%s is told as "%s"', (error, text) => {
  expect(boyongErrorText(error)).toBe(text)
})

test('what is owed is read with its separators, and a missing total is not zero', () => {
  const tagihan = [{ nama: 'SPP', sisa: '1.500.000' }]
  expect(readDetail({ tagihan })).toMatchObject({ tagihan: [{ sisa: 1_500_000 }], totalTagihan: null })
  expect(readDetail({ totalTagihan: 0, wali: [{ nama: ' ' }] })).toMatchObject({
    totalTagihan: 0,
    wali: [{ nama: null }],
  })
  expect(() => readDetail([])).toThrow()
})

test('an identifier stays one part of its address, and "lanjut" travels only when it was asked', async () => {
  const sent: unknown[] = []
  const apiPost = async (path: string, body: unknown) => void sent.push([path, body])
  const repository = new BoyongRepository({ apiPost, apiGet: async () => null })
  await repository.cancelBoyong('7/../8', 'Salah')
  await repository.submitBoyong('7', 'Lulus')
  await repository.submitBoyong('7', 'Lulus', false)
  expect(sent).toEqual([
    ['boyong/7%2F..%2F8/batalkan', { alasan: 'Salah' }],
    ['boyong', { siswaId: '7', alasan: 'Lulus' }],
    ['boyong', { siswaId: '7', alasan: 'Lulus', lanjut: false }],
  ])
})

function openOffice() {
  vi.useFakeTimers()
  const asked: { query: Record<string, unknown>; answer: (value: unknown) => void }[] = []
  const apiGet = (_path: string, { queryParameters }: { queryParameters: Record<string, unknown> }) =>
    new Promise(answer => asked.push({ query: queryParameters, answer }))
  const container = createContainer(
    platformProvider.overrideWith(() => scriptedPlatform()),
    apiClientProvider.overrideWith(() => ({ apiGet }) as never),
  )
  container.get(sessionScopeProvider.notifier).open('ketua', 'super_admin')
  return { container, asked }
}

test('typing quickly sends one search, and only the newest answer counts', async () => {
  const { container, asked } = openOffice()
  const search = container.get(candidateSearchProvider.notifier)
  for (const text of ['a', 'ah', 'ahm']) search.searchCandidatesDebounced(text)
  await vi.advanceTimersByTimeAsync(400)
  search.searchCandidatesDebounced(' aisyah ')
  await vi.advanceTimersByTimeAsync(400)
  expect(asked.map(({ query }) => query.q)).toEqual(['ahm', 'aisyah'])
  asked[1]?.answer([{ id: 2, nama: 'Aisyah' }])
  asked[0]?.answer([{ id: 1, nama: 'Ahmad' }])
  await vi.advanceTimersByTimeAsync(0)
  expect(search.state).toMatchObject({ stage: 'found', candidates: [{ id: '2', nama: 'Aisyah', nis: '-' }] })
  search.searchCandidatesDebounced('a ')
  expect(search.state).toMatchObject({ stage: 'tooShort', candidates: [] })
  vi.useRealTimers()
})

test('the history goes on where it failed, and a filter begins anew with what is typed', async () => {
  const { container, asked } = openOffice()
  container.sub(boyongHistoryProvider, () => {})
  const history = container.get(boyongHistoryProvider.notifier)
  const row = (id: number) => ({ data: [{ id, siswaId: id }], adaLagi: true })
  asked[0]?.answer(row(1))
  await vi.advanceTimersByTimeAsync(0)
  void history.loadBoyongHistory(true)
  asked[1]?.answer({ data: ['x'] })
  await vi.advanceTimersByTimeAsync(0)
  expect(history.state).toMatchObject({ failure: 'Terjadi kesalahan. Coba lagi.', entries: [{ id: '1' }] })
  void history.retry()
  asked[2]?.answer(row(2))
  await vi.advanceTimersByTimeAsync(0)
  expect(history.state.entries.map(({ id }) => id)).toEqual(['1', '2'])

  history.searchFor('ani')
  history.choose('terbit')
  await vi.advanceTimersByTimeAsync(400)
  expect(asked.slice(1).map(({ query }) => [query.halaman, query.q, query.saring])).toEqual([
    [2, '', 'semua'],
    [2, '', 'semua'],
    [1, 'ani', 'terbit'],
  ])
  vi.useRealTimers()
})

test('the letters are renewed as far as somebody has read, and stay when that fails', async () => {
  const { container, asked } = openOffice()
  container.sub(boyongHistoryProvider, () => {})
  const history = container.get(boyongHistoryProvider.notifier)
  const ids = () => history.state.entries.map(({ id }) => id).join()
  const answer = async (...told: number[]) => {
    asked.at(-1)?.answer({ data: told.map(id => ({ id, siswaId: id })), adaLagi: true })
    await vi.advanceTimersByTimeAsync(0)
  }
  await answer(3, 2)
  void history.loadBoyongHistory(true)
  await answer(1)
  void history.renew()
  await answer(4, 3)
  expect(ids()).toBe('3,2,1')
  await answer(2)
  expect(ids()).toBe('4,3,2')

  void history.renew()
  asked.at(-1)?.answer({ data: ['x'] })
  await vi.advanceTimersByTimeAsync(0)
  expect(history.state).toMatchObject({ isOld: true, failure: false, isLoading: false })
  expect(ids()).toBe('4,3,2')
  vi.useRealTimers()
})

vi.mock('./DetailSheet', () => ({ showBoyongDetailSheet: async () => ({ lembaga: [] }) }))
vi.mock('./ReasonPickerSheet', () => ({ showReasonPicker: async () => 'Lulus' }))

const ahmad = { id: 'siswa-1', nama: 'Ahmad', nis: '240001', kamar: null }
const request = { id: 'b1', siswaId: ahmad.id, status: 'DIAJUKAN' }
const letter = (status: string) => ({ data: [{ ...request, status }] })
const echo = new ApiException('Santri ini sudah diajukan boyong.', 409)
const lost = new ApiException('Terputus.')
const neverSent = new ApiException('Terputus.', null, { wasSent: false })
const offline = new Error('offline')
const submitted = 'Ahmad masuk daftar santri boyong.'
const uncertain = 'Mungkin sudah berhasil. Periksa dahulu sebelum mencoba lagi.'

test.each<[act: string, error: Error, lists: Record<string, unknown>, told: string]>([
  ['submit', echo, { boyong: [request] }, submitted],
  ['submit', lost, { boyong: [request] }, submitted],
  ['submit', new ApiException('Sibuk.', 503), { boyong: [] }, 'Sibuk.'],
  ['submit', echo, { boyong: offline }, uncertain],
  ['submit', neverSent, { boyong: offline }, 'Butuh koneksi internet.'],
  ['submit', new ApiException('Alasan wajib diisi.', 422), { boyong: [request] }, 'Alasan wajib diisi.'],
  ['submit', lost, { boyong: [] }, uncertain],
  ['DIAJUKAN', lost, { boyong: [] }, 'Pengajuan dibatalkan.'],
  ['DIAJUKAN', lost, { boyong: [], 'boyong/riwayat': letter('DIBATALKAN') }, 'Pengajuan dibatalkan.'],
  ['DIAJUKAN', echo, { boyong: [], 'boyong/riwayat': letter('TERBIT') }, echo.message],
  ['DIAJUKAN', lost, { boyong: [], 'boyong/riwayat': offline }, uncertain],
  ['DIAJUKAN', new ApiException('Sibuk.', 503), { boyong: [request] }, 'Sibuk.'],
  ['TERBIT', lost, { boyong: [], 'boyong/riwayat': letter('DIBATALKAN') }, 'Pengajuan dibatalkan.'],
  ['TERBIT', lost, { boyong: [], 'boyong/riwayat': letter('TERBIT') }, uncertain],
  ['TERBIT', lost, { boyong: [], 'boyong/riwayat': offline }, uncertain],
])('%s, answered with %s, is judged by the school’s list', async (act, error, lists, told) => {
  const apiGet = async (path: string) => {
    if (lists[path] instanceof Error) throw lists[path]
    return lists[path]
  }
  const apiPost = () => Promise.reject(error)
  const container = createContainer(
    platformProvider.overrideWith(() => scriptedPlatform()),
    apiClientProvider.overrideWith(() => ({ apiGet, apiPost }) as never),
    pageStackProvider.notifier.overrideWith(() => ({ top: null }) as never),
  )
  for (const each of [withdrawalsProvider, boyongSubmissionsProvider]) container.sub(each, () => {})
  const withdrawals = container.get(withdrawalsProvider.notifier)
  if (act === 'submit') await withdrawals.startBoyongSubmission(ahmad)
  else
    expect(await withdrawals.confirmBoyongCancel('b1', 'Ahmad', act)).toBe(told === 'Pengajuan dibatalkan.')
  expect(container.get(snackbarsProvider)?.text).toBe(told)
  expect(withdrawals.state.isBusy).toBe(false)
})
