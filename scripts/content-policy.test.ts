import { expect, test } from 'vitest'
import { hostOf } from './content-policy'

test('only addresses that a browser accepts get into the policy; others end the build', () => {
  expect(['', '/api/', 'https://api.example/v1/'].map(hostOf)).toEqual([[], [], ['https://api.example']])
  for (const address of ['http://api.example/', 'api.example', '//api.example/', 'https://']) {
    expect(() => hostOf(address)).toThrow(address)
  }
})
