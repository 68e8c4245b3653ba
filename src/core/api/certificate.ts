import type { ServerCertificate } from '@/platform/host'
import { settings } from '@/settings'

/**
 * A further check beside the connection's own: a known certificate, or one that a known authority has issued
 * for the school.
 */
export async function approveServerCertificate(
  certificate: ServerCertificate | null,
  host: string,
  expected = settings.certificates,
): Promise<boolean> {
  const apiHost = expected.apiHostName.toLowerCase()
  if (!certificate || !apiHost || !host.trim().toLowerCase().includes(apiHost)) return false
  try {
    if (expected.sha256Fingerprints.includes(await fingerprint(certificate.der))) return true
    const issuer = certificate.issuer.toLowerCase()
    const subject = certificate.subject.toLowerCase()
    return (
      expected.issuerMarkers.some(marker => issuer.includes(marker.toLowerCase())) &&
      [apiHost, expected.institutionDomain.toLowerCase()].some(name => name && subject.includes(name))
    )
  } catch {
    return false
  }
}

async function fingerprint(der: Uint8Array): Promise<string> {
  const digest = await crypto.subtle.digest('SHA-256', new Uint8Array(der))
  return Array.from(new Uint8Array(digest), byte => byte.toString(16).padStart(2, '0')).join('')
}
