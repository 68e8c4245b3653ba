import { expect, test } from 'vitest'
import { readInstant, toWib } from '@/core/time'
import { listAllCheckpoints } from './checkpoints'
import { post, scan, slot } from './testing'

const noon = readInstant('2024-03-06 12:00') as Date

test('all checkpoints are listed by their time, and each scan counts once', () => {
  const posts = [post('gate'), post('mosque'), post('yard')]
  const slots = [
    { ...slot('evening', 'gate', '18:00', '19:00'), keterangan: ' Kunci pagar ' },
    { ...slot('morning', 'gate', ' 7:00', '08:00 '), activeDays: '', keterangan: 'Buka pagar' },
    { ...slot('friday', 'mosque', '11:00', '12:00'), activeDays: '5' },
    slot('unreadable', 'mosque', 'pagi', ''),
    slot('lost', 'somewhere', '09:00', '10:00'),
  ]
  const patrols = [
    scan(noon, { postId: 'yard' }),
    scan(noon, { postId: 'gate' }),
    scan(noon, { postId: 'mosque', postScheduleId: 'friday' }),
  ]
  const list = listAllCheckpoints(posts, slots, patrols, toWib(noon))
  expect(list.postStatuses.map(each => [each.postScheduleId, each.post.serverId, each.status])).toEqual([
    ['unreadable', 'mosque', 'belumScan'],
    ['morning', 'gate', 'sudahScan'],
    ['evening', 'gate', 'belumScan'],
    ['', 'yard', 'sudahScan'],
  ])
  expect(list.postNotes).toEqual(new Map([['gate', 'Kunci pagar']]))
  expect(list.postTimeRanges).toEqual(new Map([['gate', '18:00 – 19:00']]))
  expect(list.patrolPosts).toEqual(posts)
})
