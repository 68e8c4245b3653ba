import { ApiException, type SchoolApi } from '@/core/api/contract'
import { apiPath } from '@/core/api/path'
import { isJsonMap } from '@/core/json'
import { parseSantriProfileRecord, type SantriProfileRecord } from './record'

/** A failure whose message people can read as it stands. */
abstract class ProfileException extends Error {}

export class ProfileOfflineException extends ProfileException {
  override message = 'Profil santri hanya bisa dibuka saat online.'
}

export class SantriNotFoundException extends ProfileException {
  override message = 'Santri tidak ditemukan.'
}

export class ProfileForbiddenException extends ProfileException {
  override message = 'Anda tidak memiliki izin melihat profil santri.'
}

/** What people are told when a profile could not be opened. */
export const profileErrorText = (error: unknown): string =>
  error instanceof ProfileException ? error.message : 'Gagal memuat profil santri. Coba lagi.'

export class SantriProfileRepository {
  constructor(
    private readonly apiGet: SchoolApi['apiGet'],
    private readonly hasConnection: () => Promise<boolean>,
  ) {}

  async fetchSantriProfile(serverId: string, signal?: AbortSignal): Promise<SantriProfileRecord> {
    if (!(await this.hasConnection())) throw new ProfileOfflineException()
    const reply = await this.apiGet(apiPath`profil-santri/${serverId}`, { signal }).catch(error => {
      const status = error instanceof ApiException ? error.statusCode : null
      if (status === 404) throw new SantriNotFoundException()
      if (status === 403) throw new ProfileForbiddenException()
      throw error
    })
    if (!isJsonMap(reply) || !isJsonMap(reply.data))
      throw new TypeError('Respons profil santri tidak sesuai.')
    return parseSantriProfileRecord(reply.data)
  }
}
