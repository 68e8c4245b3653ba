import { type CardSource, cardUidCandidates } from '@/core/cards'
import { type LocalDatabase, matchRfidUid, type SantriModel, withoutFace } from '@/core/database'

/** Whose card this is, in whichever of its forms the card was registered. */
export async function findSantriByCardUid(
  database: LocalDatabase,
  raw: string,
  source: CardSource,
): Promise<SantriModel | null> {
  for (const uid of cardUidCandidates(raw, source)) {
    const santri = await database.santriCollection.find(matchRfidUid(uid), withoutFace).first()
    if (santri) return santri
  }
  return null
}
