import { useState } from 'react'
import { flushSync } from 'react-dom'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { useSteadyRows } from './steady-rows'
import { renderInApp } from './testing'

interface Visit {
  readonly name: string
  readonly hasEnded?: boolean
}

const ahmad = { name: 'Ahmad' }
const budi = { name: 'Budi' }

/** Lies at the lower edge, as a sheet does. Each row calls a student, and ends the visit at its right end. */
function Visits({ onPress }: { onPress: (button: string) => readonly Visit[] }) {
  const list = useSteadyRows<HTMLUListElement>()
  const [visits, setVisits] = useState<readonly Visit[]>([ahmad, budi])
  const button = (label: string) => (
    <button type="button" style={{ width: 80, height: 40 }} onClick={() => setVisits(onPress(label))}>
      {label}
    </button>
  )
  return (
    <ul ref={list} style={{ position: 'fixed', right: 0, bottom: 0 }}>
      {visits.map(({ name, hasEnded }) => (
        <li key={name} style={{ display: 'flex', justifyContent: 'end' }}>
          {button(`Panggil ${name}`)}
          {!hasEnded && button(`Selesai ${name}`)}
        </li>
      ))}
    </ul>
  )
}

/** Both taps meet what stands there at their moment. No time passes between them, however busy the machine is. */
function tapTwice(button: Element) {
  const { x, y } = button.getBoundingClientRect()
  const tap = () => (document.elementFromPoint(x + 1, y + 1) as HTMLElement).click()
  flushSync(tap)
  flushSync(tap)
}

test.each<[string, readonly Visit[], string[]]>([
  ['leaves', [ahmad], ['Selesai Budi']],
  ['stays without this button', [ahmad, { ...budi, hasEnded: true }], ['Selesai Budi']],
  ['gives way to a new one', [ahmad, budi, { name: 'Citra' }], ['Selesai Budi']],
  ['stays as it is', [ahmad, budi], ['Selesai Budi', 'Selesai Budi']],
])('a double tap on a row that %s', async (_what, after, expected) => {
  const pressed: string[] = []
  const press = (button: string) => {
    pressed.push(button)
    return after
  }
  await renderInApp(<Visits onPress={press} />)
  const end = page.getByText('Selesai Budi')
  // What has just appeared rests, too.
  await userEvent.hover(end)
  tapTwice(end.element())
  expect(pressed).toEqual(expected)
  // What has moved answers again.
  await userEvent.click(page.getByText('Panggil Ahmad'))
  expect(pressed.at(-1)).toBe('Panggil Ahmad')
})
