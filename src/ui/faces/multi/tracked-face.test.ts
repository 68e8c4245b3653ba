import { expect, test } from 'vitest'
import { SantriModel } from '@/core/database'
import { sample } from '@/core/database/testing'
import { scriptedFace } from '@/platform/faces'
import { type FaceOutcome, TrackedFace } from './tracked-face'

const santri = (serverId: string) => sample(SantriModel, { serverId, nama: serverId, status: 'aktif' })

const [ahmad, budi] = [scriptedFace(1).embedding, scriptedFace(2).embedding]
const stranger: FaceOutcome = { kind: 'unknown', label: 'Tidak Dikenal', similarity: 40 }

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
  face.conclude(stranger, ahmad, 200)
  expect([at(1399), at(1400)]).toEqual(['Tidak Dikenal', '? Mengenali...'])
  expect(face.confirmHit('ahmad', 1500)).toBe(false)
  face.conclude({ kind: 'pending', santriId: 'ahmad' }, ahmad, 1500)
  expect([at(1949), at(1950)]).toEqual(['Memverifikasi...', '? Mengenali...'])
  expect([at(2000, 'extremeAngle'), at(2100)]).toEqual(['Hadapkan wajah', 'Menstabilkan...'])
})

test('whoever was recorded reads so as long as he stays, and the next one in his place is seen', () => {
  const { face, at, attended } = watched()
  face.answer(santri('ahmad'), { similarity: 90, embedding: ahmad }, 'Hadir', 0)
  attended.add('ahmad')
  expect([at(1199), at(1200)]).toEqual(['ahmad', '? ahmad'])
  face.answer(santri('ahmad'), { similarity: 91, embedding: ahmad }, 'Sudah Absen', 1300)
  expect([at(5999), face.caption.sublabel]).toEqual(['? ahmad', 'Hadir • 90%'])
  expect([at(6000, 'extremeAngle'), face.caption.sublabel]).toEqual(['ahmad', 'Sudah Absen'])
  // One look that does not fit, and then one that does.
  face.conclude(stranger, budi, 6300)
  face.conclude(stranger, ahmad, 7600)
  face.conclude({ kind: 'pending', santriId: 'budi' }, budi, 8800)
  expect(at(8900)).toBe('ahmad')
  face.conclude(stranger, budi, 9300)
  expect(at(9400)).toBe('Tidak Dikenal')
})

test('a refusal holds for six seconds while others are looked for, and what was not recorded is tried at once', () => {
  const { face, at } = watched()
  at(0)
  face.answer(santri('ahmad'), { similarity: 90, embedding: ahmad }, 'Belum Dibuka', 0)
  expect([at(1199), at(5999), at(6000)]).toEqual(['ahmad', '? ahmad', '? Mengenali...'])
  face.answer(santri('ahmad'), { similarity: 90, embedding: ahmad }, undefined, 7000)
  expect([face.caption.sublabel, at(8200)]).toEqual(['Belum Tercatat', '? Mengenali...'])
})
