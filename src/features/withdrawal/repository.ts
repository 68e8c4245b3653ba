import { apiClientProvider } from '@/core/api/client'
import { ApiException, type SchoolApi } from '@/core/api/contract'
import { apiPath } from '@/core/api/path'
import { asJsonMap } from '@/core/json'
import { provider } from '@/core/state'
import {
  type BoyongCandidate,
  type BoyongHistoryPage,
  type BoyongSantriDetail,
  type BoyongSubmission,
  jsonMapList,
  readCandidate,
  readDetail,
  readLetterEntry,
  readSubmission,
} from './records'

const historyPath = 'boyong/riwayat'

/** Withdrawals exist at the school only; the device keeps nothing of them. */
export class BoyongRepository {
  constructor(private readonly api: Pick<SchoolApi, 'apiGet' | 'apiPost'>) {}

  async fetchBoyongReasons(): Promise<string[]> {
    const { boyongReasons } = asJsonMap(await this.api.apiGet('surat/settings'))
    return Array.isArray(boyongReasons) ? boyongReasons.map(String) : []
  }

  async fetchBoyongSubmissions(signal?: AbortSignal): Promise<BoyongSubmission[]> {
    return jsonMapList(await this.api.apiGet('boyong', { signal })).map(readSubmission)
  }

  async searchBoyongCandidates(q: string, signal?: AbortSignal): Promise<BoyongCandidate[]> {
    const options = { queryParameters: { q }, signal }
    return jsonMapList(await this.api.apiGet('boyong/kandidat', options)).map(readCandidate)
  }

  /** `lanjut` tells whether the student goes on learning here; it is asked only of those who are enrolled. */
  async submitBoyong(siswaId: string, alasan: string, lanjut?: boolean): Promise<void> {
    await this.api.apiPost('boyong', { siswaId, alasan, ...(lanjut !== undefined && { lanjut }) })
  }

  async cancelBoyong(id: string, alasan: string): Promise<void> {
    await this.api.apiPost(apiPath`boyong/${id}/batalkan`, { alasan })
  }

  async fetchBoyongSantriDetail(siswaId: string, signal?: AbortSignal): Promise<BoyongSantriDetail> {
    return readDetail(await this.api.apiGet(apiPath`boyong/santri/${siswaId}`, { signal }))
  }

  async fetchBoyongHistory(
    halaman: number,
    q: string,
    saring: string,
    signal?: AbortSignal,
  ): Promise<BoyongHistoryPage> {
    const answer = await this.api
      .apiGet(historyPath, { queryParameters: { q, saring, halaman }, signal })
      .catch(error => {
        const isMissing = error instanceof ApiException && error.statusCode === 404
        throw isMissing ? new ApiException(`Cannot GET ${historyPath}`, 404) : error
      })
    const { data, adaLagi } = asJsonMap(answer)
    return { hasMore: adaLagi === true, entries: jsonMapList(data).map(readLetterEntry) }
  }

  /** None when the student's newest letters do not name this one. */
  async fetchLetterStatus(id: string, nama: string): Promise<string | null> {
    const { entries } = await this.fetchBoyongHistory(1, nama, 'semua')
    return entries.find(each => each.id === id)?.status ?? null
  }
}

export const boyongRepositoryProvider = provider(watch => new BoyongRepository(watch(apiClientProvider)))

export function boyongErrorText(error: unknown): string {
  if (!(error instanceof ApiException)) return 'Terjadi kesalahan. Coba lagi.'
  const { statusCode, message } = error
  if (statusCode === null) return 'Butuh koneksi internet.'
  if (statusCode === 404 && message.startsWith('Cannot '))
    return 'Fitur boyong belum aktif di server. Hubungi admin untuk memperbarui server.'
  if (statusCode === 403) return 'Hanya Ketua Yayasan yang dapat mengajukan boyong.'
  return message.trim() ? message : 'Terjadi kesalahan. Coba lagi.'
}

/** For states that show the reason of a failure as it is. */
export const withBoyongText = (error: unknown): never => {
  throw new ApiException(boyongErrorText(error))
}
