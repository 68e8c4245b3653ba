import { expect, test } from 'vitest'
import { parseUser } from '@/core/session/user'
import { byActiveRole, byAnyRole, viewsOf } from './audience'
import { filterChoicesOf } from './filter-choices'
import { looksFemaleGender } from './gender'

test.each([
  ['pengurus', ['pengurus'], 'staff', 'staff'],
  ['pengurus', ['pengurus', 'Wali Santri'], 'both', 'both'],
  ['pengurus', ['pengurus', 'santri'], 'staff', 'both'],
  ['kasir', ['kasir'], 'staff', 'child'],
  ['wali_santri', ['wali_santri', 'pengurus'], 'child', 'child'],
  ['santri', ['santri', 'guru'], 'child', 'child'],
])('%s among %j sees by active role %s, by any role %s', (role, roles, active, any) => {
  const user = parseUser({ id: '1', role, roles })
  const seen = [byActiveRole, byAnyRole].map(audience => {
    const { isStaff, hasBoth } = viewsOf(user, audience)
    return hasBoth ? 'both' : isStaff ? 'staff' : 'child'
  })
  expect(seen).toEqual([active, any])
})

test('rooms and classes are offered once, and only real ones', () => {
  const students = [' A1 ', 'A1', '-', '', 'A02'].map(kamar => ({ kamar, kelas: 'VII A' }))
  expect(filterChoicesOf(students)).toEqual({ kamarOptions: ['A02', 'A1'], kelasOptions: ['VII A'] })
})

test.each([
  [true, ['P', 'Perempuan', 'wanita', ' perempuan ', 'Putri']],
  [false, ['L', 'Laki-laki', '', null, 'Pria', 'putra']],
])('female %s: %j', (isFemale, texts) => {
  expect(texts.map(looksFemaleGender)).toEqual(texts.map(() => isFemale))
})
