import { expect, test } from 'vitest'
import { isSelectedStudent } from './face-verification'

test.each([
  ['anybody', {}, true],
  ['the same identifier', { expectedServerId: ' siswa-1 ', expectedName: 'Budi' }, true],
  ['a namesake', { expectedServerId: 'siswa-2', expectedName: 'Ahmad Fauzan' }, false],
  ['the same name', { expectedServerId: ' ', expectedName: 'ahmad fauzan ' }, true],
  ['another name', { expectedName: 'Ahmad  Fauzan' }, false],
])('who is expected: %s', (_who, check, isSelected) => {
  expect(isSelectedStudent({ serverId: 'siswa-1', nama: 'AHMAD FAUZAN' }, check)).toBe(isSelected)
})
