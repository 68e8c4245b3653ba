/*
 * Takes pictures of the picker's three looks (result list, confirming sheet and chosen card) at
 * two display sizes, each in light and dark. It fills a fresh database with fifty students, prints
 * how long a search takes, and then walks through the same steps for every combination. Its one
 * expectation is that a result row becomes visible.
 */
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { createLocalDatabase, localDatabaseProvider, SantriModel, filterSantriAktif, filterSantriBySearch } from '@/core/database'
import { renderInApp } from '../testing'
import { StudentPicker } from '.'

/**
 * The initial student is read only when the form mounts, which lets a card be drawn without a
 * search before it.
 */
function Form({ initial = null }: { initial?: SantriModel | null }) {
  const [student, setStudent] = useState<SantriModel | null>(initial)
  return (
    <div style={{ padding: 16, display: 'grid', gap: 16 }}>
      <b>Pilih Santri *</b>
    <StudentPicker selectedStudent={student} onSelected={setStudent} onClear={() => setStudent(null)} hintText="Ketik nama atau NIS santri..." />
    </div>
  )
}
test('shots', async () => {
  const database = createLocalDatabase(`test-${crypto.randomUUID()}`)
  await database.open()
  const names = ['Ahmad Fauzan', 'Aisyah Putri', 'Muhammad Rizki Ramadhan Al-Hafidz Nurhidayatullah', 'Siti Nur Aisyah', 'Budi Santoso']
  // One string of 192 random numbers, shared by all students as their face data.
  const emb = JSON.stringify(Array.from({ length: 192 }, () => Math.random()))
  // The five names repeat: students 0, 5, 10 and so on are all Ahmad Fauzan, ten in total. Ids and
  // numbers stay unique, running from 240001 to 240050.
  await database.santriCollection.putAll(
    Array.from({ length: 50 }, (_, i) =>
      SantriModel.create({ serverId: `s${i}`, noInduk: String(240001 + i), nama: names[i % 5]!, status: 'aktif', kamar: 'Al-Fatih 1', kelas: '7A', alamat: 'Jl. Raya Selvagra No. 12, Kabupaten Bandung Barat, Jawa Barat', faceEmbedding: emb }),
    ),
  )
  // Repeated so that a slow first read can be told from the later ones. The times are printed, not
  // checked.
  for (let i = 0; i < 3; i++) {
    const t = performance.now()
    const r = await database.santriCollection.find(filterSantriBySearch('ahmad'), filterSantriAktif).all()
    console.log('query ms', performance.now() - t, r.length)
  }
  const s = (await database.santriCollection.find(filterSantriBySearch('rizki')).all())[0]!
  const dir = '/work/main/node_modules/.shots'
  // Two sizes times two brightnesses give four rounds of three pictures. Width and brightness are
  // part of each file name, so no round overwrites another.
  for (const [w, h] of [[390, 844], [820, 1100]] as const)
    for (const brightness of ['light', 'dark'] as const) {
      await page.viewport(w, h)
      const overrides = [localDatabaseProvider.overrideWith(() => database)]
      const { show } = await renderInApp(<Form />, { brightness, overrides })
      await page.getByRole('textbox').fill('ah')
      await expect.element(page.getByRole('listitem').first()).toBeVisible()
      await page.screenshot({ path: `${dir}/pick-${w}-${brightness}.png` })
      await page.getByRole('listitem').nth(1).getByRole('button').click()
      // Gives the sheet time to settle before the picture is taken.
      await new Promise(r => setTimeout(r, 500))
      await page.screenshot({ path: `${dir}/confirm-${w}-${brightness}.png` })
      await page.getByRole('button', { name: 'Pilih Santri Ini' }).click()
      await new Promise(r => setTimeout(r, 500))
      // Two cards in one picture: a student as stored, and a copy with the status keluar, which
      // takes the error colour.
      await show(<><Form initial={s} key="x" /><Form initial={{ ...s, status: 'keluar', nama: 'Ani' }} key="y" /></>)
      await page.screenshot({ path: `${dir}/card-${w}-${brightness}.png` })
      await show(null)
    }
}, 60000)
