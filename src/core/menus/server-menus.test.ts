import { expect, test } from 'vitest'
import { isAcceptedServerMenu, relabelServerMenu } from '.'

test.each([
  [{ key: 'profil', label: 'Profil Saya' }, true],
  [{ key: 'absensi_mandiri', label: 'Absensi' }, false],
  [{ menuKey: 'absensi_mandiri' }, false],
  [{ key: 'absensi', label: 'Absensi Diri' }, false],
  [['profil'], false],
  ['profil', false],
  [null, false],
])('%j is accepted: %s', (menu, accepted) => {
  expect(isAcceptedServerMenu(menu)).toBe(accepted)
})

test('attendance at activities keeps its name, every other menu that of the server', () => {
  expect(relabelServerMenu({ menuKey: 'absensi_siswa', label: 'Absen', orderIndex: 3 })).toEqual({
    menuKey: 'absensi_siswa',
    label: 'Absensi Kegiatan',
    orderIndex: 3,
  })
  expect(relabelServerMenu({ key: 'gaji', label: 'Honor' })).toEqual({ key: 'gaji', label: 'Honor' })
})
