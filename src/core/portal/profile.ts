import { asJsonMap, type JsonMap, textOr, valueIn } from '@/core/json'
import type { SantriProfileBundle } from './bundle'

/** A student as every screen shows them. */
export interface StudentProfile {
  readonly siswaId: string
  readonly namaLengkap: string
  readonly nis: string
  readonly jenisKelamin: string
  readonly relationship: string
  readonly foto: unknown
  readonly tempatLahir: string
  readonly tanggalLahir: unknown
  readonly kamar: string
  readonly kelasFormal: string
  readonly kelasMadin: string
  readonly status: string
  readonly statusMukim: string
  readonly alamat: string
}

/** Also where the school names no relationship. */
export const SELF = 'Diri Sendiri'

/** The name of a student, a child or an entry of the children's list, as it came. */
export const nameIn = (map: JsonMap): unknown => valueIn(map, 'nama_lengkap', 'namaLengkap')

export const normaliseProfile = (profile: JsonMap, relationship = SELF): StudentProfile => ({
  siswaId: textOr(profile.id, ''),
  namaLengkap: textOr(nameIn(profile)),
  nis: textOr(profile.nis),
  jenisKelamin: textOr(profile.jenis_kelamin ?? profile.jenisKelamin, 'Laki-laki'),
  relationship,
  foto: profile.foto,
  tempatLahir: textOr(profile.tempat_lahir, ''),
  tanggalLahir: profile.tanggal_lahir,
  kamar: roomLabelOf(profile),
  kelasFormal: classLabelOf(profile),
  kelasMadin: textOr(profile.kelas_madin),
  status: textOr(profile.status, 'Aktif'),
  statusMukim: textOr(profile.status_mukim, 'Mukim'),
  alamat: textOr(profile.alamat_lengkap ?? profile.alamat),
})

/** The student whom the bundle covers. */
export function currentProfileOf({ daftarAnak, data }: SantriProfileBundle): StudentProfile {
  const profile = asJsonMap(data.profil)
  return normaliseProfile(profile, textOr(daftarAnak.find(isChild(profile))?.relationship, SELF))
}

/** All students of the account; only the one whom the bundle covers is known in full. */
export function childProfilesOf({ daftarAnak, data }: SantriProfileBundle): StudentProfile[] {
  const profile = asJsonMap(data.profil)
  if (daftarAnak.length === 0) return textOr(profile.id, '') ? [normaliseProfile(profile)] : []
  const isCurrent = isChild(profile)
  return daftarAnak.map(child => {
    if (isCurrent(child)) return normaliseProfile(profile, textOr(child.relationship, SELF))
    const { id, nama_lengkap, namaLengkap, nis, jenis_kelamin, jenisKelamin, foto } = child
    const known = { id, nama_lengkap, namaLengkap, nis, jenis_kelamin, jenisKelamin, foto }
    return normaliseProfile(known, textOr(child.relationship, 'Anak'))
  })
}

export function isFemaleProfile({ data }: SantriProfileBundle): boolean {
  return ['perempuan', 'p'].includes(textOr(asJsonMap(data.profil).jenis_kelamin, '').toLowerCase())
}

export function roomLabelOf(profile: JsonMap): string {
  const [asrama, kamar] = [partOf(profile.asrama), partOf(profile.kamar)]
  if (!asrama || !kamar) return kamar || asrama || '-'
  return kamar.toLowerCase().includes(asrama.toLowerCase()) ? kamar : `${asrama} - ${kamar}`
}

export function classLabelOf(profile: JsonMap): string {
  const [kelas, lembaga] = [partOf(profile.kelas), partOf(profile.lembaga)]
  return kelas && lembaga ? `${kelas} (${lembaga})` : kelas || lembaga || '-'
}

/** The school writes "-" for what a student does not have. */
function partOf(value: unknown): string {
  const text = textOr(value, '')
  return text === '-' ? '' : text
}

function isChild(profile: JsonMap): (child: JsonMap) => boolean {
  const id = textOr(profile.id, '')
  return child => id !== '' && String(child.id ?? '') === id
}
