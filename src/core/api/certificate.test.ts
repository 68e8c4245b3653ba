import { expect, test } from 'vitest'
import { approveServerCertificate } from './certificate'

const der = new TextEncoder().encode('certificate')
const pinned = Buffer.from(await crypto.subtle.digest('SHA-256', der)).toString('hex')
const expected = {
  apiHostName: 'api.sekolah.example',
  institutionDomain: 'sekolah.example',
  sha256Fingerprints: [pinned],
  issuerMarkers: ['Good Authority'],
}
const other = new Uint8Array(3)

test.each([
  ['a pinned one', { der, issuer: '', subject: '' }, 'API.sekolah.example', true],
  ['a pinned one of another host', { der, issuer: '', subject: '' }, 'elsewhere.example', false],
  [
    'one for the school',
    { der: other, issuer: 'CN=good authority R3', subject: 'CN=*.Sekolah.example' },
    'api.sekolah.example',
    true,
  ],
  [
    'one for somebody else',
    { der: other, issuer: 'CN=good authority R3', subject: 'CN=toko.example' },
    'api.sekolah.example',
    false,
  ],
  [
    'one of an unknown authority',
    { der: other, issuer: 'CN=proxy', subject: 'CN=sekolah.example' },
    'api.sekolah.example',
    false,
  ],
  ['none', null, 'api.sekolah.example', false],
])('%s', async (_case, certificate, host, approved) => {
  expect(await approveServerCertificate(certificate, host, expected)).toBe(approved)
})
