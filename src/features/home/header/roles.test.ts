import { expect, test } from 'vitest'
import { roleColor, roleLabel } from './roles'

test.each([
  ['wali_siswa', 'Wali Santri', '#765A1B'],
  ['Security', 'Satpam', '#BA1A1A'],
  ['ADMIN_SMK', 'Admin SMK', '#6200EA'],
  ['tim_dapur', 'Tim Dapur', '#455A64'],
  ['constructor', 'Constructor', '#455A64'],
  ['', '', '#455A64'],
])('%s is shown as "%s"', (role, label, colour) => {
  expect([roleLabel(role), roleColor(role)]).toEqual([label, colour])
})
