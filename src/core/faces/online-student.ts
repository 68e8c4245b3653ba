import { localDatabaseProvider, SantriModel } from '@/core/database'
import { type JsonMap, valueIn } from '@/core/json'
import type { Container } from '@/core/state'
import { faceBiometricsProvider } from './biometrics'

/** The student whom the school has recognised. One whom this device does not know yet is stored from the answer. */
export async function santriFromCandidate(
  container: Container,
  candidate: JsonMap,
): Promise<SantriModel | null> {
  const text = (...keys: string[]) => String(valueIn(candidate, ...keys) ?? '')
  const serverId = text('id')
  if (!serverId) return null
  const { santriCollection } = container.get(localDatabaseProvider)
  const { student, isNew } = await santriCollection.write(async () => {
    const [known] = await santriCollection.withKeys([serverId])
    if (known) return { student: known, isNew: false }
    const added = SantriModel.create({
      serverId,
      noInduk: text('nis'),
      nama: text('namaLengkap') || 'Santri',
      kamar: text('namaKamar') || '-',
      kelas: text('namaKelas') || '-',
      status: 'Aktif',
      fotoUrl: text('masterFoto', 'foto', 'fotoUrl') || null,
      faceModelVersion: text('faceModelVersion') || 'arcface-512d',
      faceEnrolledAt: new Date(),
    })
    // Another record may still hold this number, but the school's answer says whose it is now.
    const holders = await santriCollection.withAny('noInduk', [added.noInduk])
    await santriCollection.putAll([...holders.map(holder => ({ ...holder, noInduk: '' })), added])
    return { student: added, isNew: true }
  })
  if (isNew) container.get(faceBiometricsProvider).clearFaceTemplateCache()
  return student
}
