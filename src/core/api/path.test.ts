import { expect, test } from 'vitest'
import { apiPath } from './path'

test('an identifier stays in its place of the path', () => {
  expect(apiPath`guests/${'a/../b?x=1#y'}/exit`).toBe('guests/a%2F..%2Fb%3Fx%3D1%23y/exit')
  expect(apiPath`shifts/${7}`).toBe('shifts/7')
  for (const trick of ['', '.', '..']) expect(() => apiPath`guests/${trick}`).toThrow()
})
