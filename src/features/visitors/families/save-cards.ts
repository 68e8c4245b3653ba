import { apiClientProvider } from '@/core/api/client'
import { ApiException, problemAfter } from '@/core/api/contract'
import { loadFailureText } from '@/core/api/school-records'
import { normalizeCardUid } from '@/core/cards'
import { sessionScopeProvider } from '@/core/session/scope'
import type { Container } from '@/core/state'
import { loadWaliRfidList, saveWaliRfid } from '../visits'

export interface FamilyCards {
  readonly ayah: string
  readonly ibu: string
}

interface Saving {
  readonly isSaved: boolean
  /** What the school says of the new numbers, or why there are none. */
  readonly text: string
}

/**
 * Both cards are saved together, and another desk may have recorded one of them a moment ago: who doesn't know what
 * stands there now saves nothing.
 */
export async function saveCards(
  container: Container,
  familyId: string,
  changed: Partial<FamilyCards>,
): Promise<Saving> {
  const api = container.get(apiClientProvider)
  const { signal } = container.get(sessionScopeProvider)
  const loadCards = async (): Promise<FamilyCards> => {
    const family = (await loadWaliRfidList(api, signal)).find(({ id }) => id === familyId)
    if (!family) throw new ApiException('Data wali tidak ditemukan.')
    return { ayah: family.rfidAyah ?? '', ibu: family.rfidIbu ?? '' }
  }
  const failed = (text: string) => ({ isSaved: false, text })

  const known = await loadCards().catch(loadFailureText)
  if (typeof known === 'string') return failed(known)
  const sent = { ...known, ...changed }
  const areSaved = async () => {
    const { ayah, ibu } = await loadCards()
    return isSameCard(ayah, sent.ayah) && isSameCard(ibu, sent.ibu)
  }
  try {
    return { isSaved: true, text: await saveWaliRfid(api, familyId, sent.ayah, sent.ibu) }
  } catch (error) {
    const refused = loadFailureText(error) || 'Gagal menyimpan RFID'
    const problem = await problemAfter(error, areSaved, { refused })
    return problem === null ? { isSaved: true, text: 'RFID berhasil disimpan' } : failed(problem)
  }
}

const isSameCard = (one: string, other: string) => normalizeCardUid(one) === normalizeCardUid(other)
