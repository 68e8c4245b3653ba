import { expect, test } from 'vitest'
import { SantriModel } from '@/core/database'
import { TrackedFace } from './tracked-face'

const santri = (serverId: string) =>
  SantriModel.create({ serverId, nama: serverId, noInduk: '', kelas: '', kamar: '', status: 'aktif' })

function watched(attended = new Set<string>()) {
  const face = new TrackedFace()
  const at = (now: number, pose: 'ready' | 'extremeAngle' = 'ready') => {
    const { caption, isDue } = face.see({ pose, attended, now })
    return isDue ? `? ${caption.label}` : caption.label
  }
  return { face, at, attended }
}

test('a face is looked at when it holds still, then once in a while, and sooner to confirm', () => {
  const { face, at } = watched()
  expect([at(0), at(150)]).toEqual(['Menstabilkan...', '? Mengenali...'])
  face.conclude({ kind: 'unknown', label: 'Tidak Dikenal', similarity: 40 }, 200)
  expect([at(1399), at(1400)]).toEqual(['Tidak Dikenal', '? Mengenali...'])
  expect(face.confirmHit('ahmad', 1500)).toBe(false)
  face.conclude({ kind: 'pending', santriId: 'ahmad' }, 1500)
  expect([at(1949), at(1950)]).toEqual(['Memverifikasi...', '? Mengenali...'])
  expect([at(2000, 'extremeAngle'), at(2100)]).toEqual(['Hadapkan wajah', 'Menstabilkan...'])
})

test('whoever was recorded reads so as long as he stays, and the next one in his place is seen', () => {
  const { face, at, attended } = watched()
  face.answer(santri('ahmad'), 90, 'Hadir', 0)
  attended.add('ahmad')
  expect([at(5999), face.caption.sublabel]).toEqual(['ahmad', 'Hadir • 90%'])
  expect([at(6000, 'extremeAngle'), face.caption.sublabel]).toEqual(['ahmad', 'Sudah Absen'])
  expect([at(6100), at(6200)]).toEqual(['ahmad', '? ahmad'])
  face.conclude({ kind: 'pending', santriId: 'ahmad' }, 6300)
  expect(at(7600)).toBe('? ahmad')
  face.conclude({ kind: 'pending', santriId: 'budi' }, 7700)
  expect(at(7800)).toBe('Memverifikasi...')
})

test('a refusal holds for six seconds, and what was not recorded is tried at once', () => {
  const { face, at } = watched()
  at(0)
  face.answer(santri('ahmad'), 90, 'Belum Dibuka', 0)
  expect([at(5999), at(6000)]).toEqual(['ahmad', '? Mengenali...'])
  face.answer(santri('ahmad'), 90, undefined, 7000)
  expect([face.caption.sublabel, at(8200)]).toEqual(['Belum Tercatat', '? Mengenali...'])
})
