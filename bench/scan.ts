import type { Page } from 'playwright-core'

export interface Spread {
  readonly medianMs: number
  readonly p95Ms: number
}

export interface ScanFigures {
  /** From the reader's Enter until the stored result has been painted. */
  readonly scan: Spread
  /** A desk that has served a thousand students must be as fast as at the beginning. */
  readonly first100: Spread
  readonly last100: Spread
  /** One record in one transaction, in the same page and with the same durability. */
  readonly plainWrite: Spread
  /** How many elements the page has gained between the first result and the last. */
  readonly grownBy: number
  readonly scans: number
}

/**
 * `page` shows an open desk. The first and the last hundred students come four in a second and are measured;
 * those between them come as fast as the desk takes them.
 */
export async function measureScans(page: Page, { scans = 1000, slowdown = 4 } = {}): Promise<ScanFigures> {
  const cards = await page.evaluate(readCards, scans)
  const browser = await page.context().newCDPSession(page)
  await browser.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
  try {
    const first = await page.evaluate(scanAll, { cards: cards.slice(0, 100), pause: 250 })
    await page.evaluate(scanAll, { cards: cards.slice(100, -100), pause: 0 })
    const last = await page.evaluate(scanAll, { cards: cards.slice(100).slice(-100), pause: 250 })
    return {
      scan: spread([...first.times, ...last.times]),
      first100: spread(first.times),
      last100: spread(last.times),
      plainWrite: spread(await page.evaluate(writePlainly, 200)),
      grownBy: last.elements - first.elements,
      scans: cards.length,
    }
  } finally {
    await browser.send('Emulation.setCPUThrottlingRate', { rate: 1 })
    await browser.detach()
  }
}

export function spread(times: readonly number[]): Spread {
  const sorted = times.toSorted((a, b) => a - b)
  const at = (share: number) => Math.round((sorted[Math.floor(sorted.length * share)] ?? 0) * 10) / 10
  return { medianMs: at(0.5), p95Ms: at(0.95) }
}

// What follows runs in the page, each function on its own.

interface Card {
  readonly uid: string
  readonly nis: string
}

/** Cards of students who have not been recorded yet. */
export async function readCards(count: number): Promise<Card[]> {
  const answerOf = <T>(request: IDBRequest<T>) =>
    new Promise<T>((resolve, reject) => {
      request.onsuccess = () => resolve(request.result)
      request.onerror = () => reject(request.error)
    })
  const database = await answerOf(indexedDB.open('ordana_mobile'))
  const all = (store: string) => answerOf(database.transaction(store).objectStore(store).getAll())
  const [students, records] = await Promise.all([all('SantriModel'), all('AbsensiModel')])
  database.close()
  const recorded = new Set(records.map(record => record.santriServerId))
  return students
    .filter(santri => santri.rfidUid && !recorded.has(santri.serverId))
    .slice(0, count)
    .map(({ rfidUid, noInduk }) => ({ uid: rfidUid, nis: noInduk }))
}

export async function scanAll({ cards, pause }: { cards: Card[]; pause: number }) {
  const press = (key: string) =>
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
  const shows = (nis: string) => {
    const result = document.querySelector('[role=dialog]')?.textContent ?? ''
    return result.includes(`NIS: ${nis}`) && /BERHASIL|TERLAMBAT/.test(result)
  }
  const painted = () => new Promise<void>(resolve => requestAnimationFrame(() => setTimeout(resolve)))

  const times: number[] = []
  for (const { uid, nis } of cards) {
    for (const digit of uid) press(digit)
    const start = performance.now()
    press('Enter')
    await new Promise<void>((resolve, reject) => {
      const late = setTimeout(() => reject(new Error(`No record for ${uid}`)), 10_000)
      const observer = new MutationObserver(() => {
        if (!shows(nis)) return
        clearTimeout(late)
        observer.disconnect()
        resolve()
      })
      observer.observe(document.body, { subtree: true, childList: true, characterData: true })
    })
    await painted()
    times.push(performance.now() - start)
    await new Promise(resolve => setTimeout(resolve, pause))
  }
  return { times, elements: document.querySelectorAll('*').length }
}

async function writePlainly(count: number): Promise<number[]> {
  const name = 'bench-plain-write'
  const database = await new Promise<IDBDatabase>((resolve, reject) => {
    const opening = indexedDB.open(name)
    opening.onupgradeneeded = () => opening.result.createObjectStore('rows', { autoIncrement: true })
    opening.onsuccess = () => resolve(opening.result)
    opening.onerror = () => reject(opening.error)
  })
  const times: number[] = []
  for (let index = 0; index < count; index++) {
    const start = performance.now()
    await new Promise<void>((resolve, reject) => {
      const transaction = database.transaction('rows', 'readwrite', { durability: 'strict' })
      transaction
        .objectStore('rows')
        .put({ localId: crypto.randomUUID(), waktuScan: new Date(), status: 'Hadir' })
      transaction.oncomplete = () => resolve()
      transaction.onerror = () => reject(transaction.error)
    })
    times.push(performance.now() - start)
  }
  database.close()
  indexedDB.deleteDatabase(name)
  return times
}
