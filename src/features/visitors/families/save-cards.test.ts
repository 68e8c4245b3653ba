import { expect, test, vi } from 'vitest'
import { apiClientProvider } from '@/core/api/client'
import { ApiException, perhapsSavedText } from '@/core/api/contract'
import { createContainer } from '@/core/state'
import { saveCards } from './save-cards'

const lost = new ApiException('Waktu habis.')
const family = (rfidAyah: string | null, rfidIbu: string | null) => [{ id: 7, rfidAyah, rfidIbu }]

/** What was typed for the father by mistake has been erased again. */
const ofMother = { ayah: '', ibu: ' 0012 ' }

/** A school that is asked for its families again and again. */
async function save(lists: unknown[], answer: unknown = {}, typed = ofMother) {
  const reply = (value: unknown) => (value instanceof Error ? Promise.reject(value) : Promise.resolve(value))
  const apiGet = vi.fn(() => reply(lists.length > 1 ? lists.shift() : lists[0]))
  const apiPatch = vi.fn((..._request: unknown[]) => reply(answer))
  const container = createContainer(apiClientProvider.overrideWith(() => ({ apiGet, apiPatch }) as never))
  const opened = { id: '7', rfidAyah: null, rfidIbu: null }
  const { isSaved, text } = await saveCards(container, opened, typed)
  return { isSaved, text, sent: apiPatch.mock.calls.map(([, body]) => body) }
}
const both = { rfidAyah: '11', rfidIbu: '0012' }

test('the card that another desk has recorded meanwhile stays', async () => {
  expect(await save([family('11', null)], { message: 'Tersimpan' })).toEqual({
    isSaved: true,
    text: 'Tersimpan',
    sent: [both],
  })
  expect(await save([family(null, '0012')], {}, { ayah: '11', ibu: '' })).toMatchObject({ sent: [both] })
})

test.each([
  ['the school does not tell what it knows', [lost], lost.message],
  ['the family is gone', [[]], 'Data wali tidak ditemukan.'],
])('nothing is saved when %s', async (_what, lists, text) => {
  expect(await save(lists)).toEqual({ isSaved: false, text, sent: [] })
})

test.each([
  ['shows them', family('11', '12'), true, 'RFID berhasil disimpan'],
  ['does not show them yet', family('11', null), false, perhapsSavedText],
  ['cannot be asked', lost, false, perhapsSavedText],
])('after a lost answer the list %s', async (_what, list, isSaved, text) => {
  expect(await save([family('11', null), list], lost)).toEqual({ isSaved, text, sent: [both] })
})
