import { expect, test } from 'vitest'
import { browserHost, type HostBridge } from './host'

const security = 'com.example.ordana_mobile/security'

test('a host answers as text, at once or later, and gives the certificate that it saw', async () => {
  const bridge: HostBridge & { level: number } = {
    level: 7,
    invoke(_channel, method, args) {
      if (method === 'late') return Promise.resolve('true')
      return method === 'echo' ? args : JSON.stringify(this.level)
    },
    certificateOf: (host, port) =>
      host === 'unseen' ? 'null' : JSON.stringify({ der: 'AQID', issuer: 'CA', subject: `${host}:${port}` }),
  }
  const host = browserHost(bridge)
  expect(await host.invoke(security, 'level')).toBe(7)
  expect(await host.invoke(security, 'late')).toBe(true)
  expect(await host.invoke(security, 'echo', { resetCounter: true })).toEqual({ resetCounter: true })
  expect(await host.certificateOf('api.example', 443)).toEqual({
    der: new Uint8Array([1, 2, 3]),
    issuer: 'CA',
    subject: 'api.example:443',
  })
  expect(await host.certificateOf('unseen', 443)).toBeNull()
})

test('without a host a call rejects, and the browser alone checks the certificate', async () => {
  const host = browserHost(undefined)
  expect(host.isPresent).toBe(false)
  await expect(host.invoke(security, 'enableSecureScreen')).rejects.toThrow()
  expect(host.certificateOf('api.example', 443)).toBeUndefined()
})
