import 'fake-indexeddb/auto'
import { beforeEach, expect, test, vi } from 'vitest'
import { PatrolModel } from '@/core/database'
import { openSchool, openTablet } from './testing'

let school: ReturnType<typeof openSchool>
beforeEach(() => {
  school = openSchool()
  vi.stubGlobal('fetch', school.fetch)
})

const patrol = (localId: string, values: Partial<PatrolModel> = {}) =>
  PatrolModel.create({
    localId,
    userId: 'user-satpam',
    postId: 'post-1',
    postName: 'Gerbang',
    scanTime: new Date(),
    radiusValid: true,
    isSopChecked: true,
    createdAt: new Date(),
    synced: false,
    ...values,
  })

test('26 patrols go up in two requests', async () => {
  const page = await openTablet().openPage()
  expect(await page.signIn('satpam')).toBe(true)
  await page.records.patrolCollection.putAll(Array.from({ length: 26 }, (_, i) => patrol(`p${i}`)))
  expect(await page.sync.syncNow().catch(e => { console.log(page.sync.state, e.inner, e.stack, e._stack, e._promise); return e })).toBe(true)
  expect(await page.db.countUnsyncedRecords()).toBe(0)
  const bodies = await school.received('sync/upload')
  expect(bodies.map(body => body.patrols?.length)).toEqual([25, 1])
  console.log(page.sync.state)
})
