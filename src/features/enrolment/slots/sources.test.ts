import { expect, test } from 'vitest'
import { slotSources } from './sources'

const nothing = { fotoUrl: null, isEnrolled: false, waiting: null, enrolment: null }
const enrolment = { masterFoto: 'master', foto: 'foto', enrollmentFoto: 'enrolled' }
const samplePhotos = { slot2: 'two', slot3: ' ' }

test.each([
  ['nothing is known', {}, [[], [], []]],
  ['the student has a profile photo', { fotoUrl: 'profile' }, [['profile'], [], []]],
  [
    'the school has photos, but no enrolment',
    { enrolment, fotoUrl: 'profile' },
    [['master', 'foto', 'enrolled', 'profile'], [], []],
  ],
  [
    'this device knows the enrolment',
    { enrolment, isEnrolled: true },
    [['master', 'foto'], ['enrolled'], []],
  ],
  [
    'the school names its samples',
    { enrolment: { ...enrolment, isEnrolled: true, samplePhotos } },
    [['master', 'foto'], ['two', 'enrolled'], []],
  ],
  [
    'an earlier enrolment has left a small copy of the profile photo',
    { enrolment: { masterFoto: 'master', samplePhotos: { slot1: 'small' } }, fotoUrl: 'profile' },
    [['master', 'profile', 'small'], [], []],
  ],
  [
    'newer samples wait here',
    { enrolment: { samplePhotos }, waiting: { slot3: 'newer' } },
    [[], [], ['newer']],
  ],
])('%s', (_, known, [slot1, slot2, slot3]) => {
  expect(slotSources({ ...nothing, ...known })).toEqual({ slot1, slot2, slot3 })
})
