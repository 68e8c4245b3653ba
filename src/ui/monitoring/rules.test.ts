import { expect, test } from 'vitest'
import { parseUser } from '@/core/session/user'
import { byAnyRole, byGuardianRole, viewsOf } from './audience'
import { filterChoicesOf } from './filter-choices'
import { looksFemaleGender } from './gender'

test.each([
  ['pengurus', ['pengurus'], 'staff', 'staff'],
  ['pengurus', ['pengurus', 'Wali Santri'], 'both', 'both'],
  ['pengurus', ['pengurus', 'santri'], 'staff', 'both'],
  ['ketua_yayasan', ['Ketua Yayasan'], 'staff', 'staff'],
  ['wali_santri', ['wali_santri', 'pengurus'], 'child', 'child'],
  ['santri', ['santri', 'guru'], 'child', 'child'],
])(
  '%s among %j sees %s, and %s where students have own records, too',
  (role, roles, asGuardian, asFamily) => {
    const user = parseUser({ id: '1', role, roles })
    const seen = [byGuardianRole, byAnyRole].map(audience => {
      const { isStaff, hasBoth } = viewsOf(user, audience)
      return hasBoth ? 'both' : isStaff ? 'staff' : 'child'
    })
    expect(seen).toEqual([asGuardian, asFamily])
  },
)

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
