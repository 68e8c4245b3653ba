import type { KeptKey, Preferences } from './preferences'

export interface Biometrics {
  isDeviceSupported(): Promise<boolean>
  canCheck(): Promise<boolean>
  /** The kinds that the owner of the device has set up; empty when none. */
  enrolled(): Promise<string[]>
  /** True when the person was recognised; a cancel or a lock-out may also reject. */
  authenticate(reason: string): Promise<boolean>
}

const credentialKey: KeptKey = 'biometric_credential_id'
const refusalsBeforeRenewal = 3

/**
 * The browser checks a fingerprint only for a credential. Ours never goes to a server: it is created at the first
 * check, which asks for the finger as well, and its id is kept on this device.
 */
export function browserBiometrics(preferences: Preferences): Biometrics {
  let refusals = 0
  const isReady = async () =>
    (await globalThis.PublicKeyCredential?.isUserVerifyingPlatformAuthenticatorAvailable()) ?? false

  return {
    isDeviceSupported: isReady,
    canCheck: isReady,
    enrolled: async () => ((await isReady()) ? ['fingerprint'] : []),
    async authenticate() {
      const known = await preferences.text(credentialKey)
      try {
        if (known) await askWith(known)
        else await preferences.set(credentialKey, await createCredential())
        refusals = 0
        return true
      } catch (failure) {
        if ((failure as Error).name !== 'NotAllowedError') throw failure
        // A credential deleted in the device's settings looks like a cancelled check. After some, a new one is made.
        refusals += 1
        if (refusals >= refusalsBeforeRenewal) await preferences.remove(credentialKey)
        return false
      }
    },
  }
}

async function askWith(credentialId: string): Promise<void> {
  await navigator.credentials.get({
    publicKey: {
      challenge: crypto.getRandomValues(new Uint8Array(32)),
      allowCredentials: [{ type: 'public-key', id: bytesOf(credentialId), transports: ['internal'] }],
      userVerification: 'required',
    },
  })
}

async function createCredential(): Promise<string> {
  const credential = await navigator.credentials.create({
    publicKey: {
      challenge: crypto.getRandomValues(new Uint8Array(32)),
      rp: { name: 'Corvanta' },
      user: { id: crypto.getRandomValues(new Uint8Array(16)), name: 'Corvanta', displayName: 'Corvanta' },
      pubKeyCredParams: [
        { type: 'public-key', alg: -7 },
        { type: 'public-key', alg: -257 },
      ],
      authenticatorSelection: {
        authenticatorAttachment: 'platform',
        residentKey: 'discouraged',
        userVerification: 'required',
      },
    },
  })
  return textOf((credential as PublicKeyCredential).rawId)
}

const textOf = (bytes: ArrayBuffer) => btoa(String.fromCharCode(...new Uint8Array(bytes)))
const bytesOf = (text: string) => Uint8Array.from(atob(text), character => character.charCodeAt(0))

/** `finger` decides how the next check ends; `asked` holds the reasons given. */
export function scriptedBiometrics(finger: 'recognised' | 'refused' | 'none' = 'recognised') {
  const sensor = {
    finger,
    asked: [] as string[],
    isDeviceSupported: async () => true,
    canCheck: async () => sensor.finger !== 'none',
    enrolled: async () => (sensor.finger === 'none' ? [] : ['fingerprint']),
    async authenticate(reason: string) {
      sensor.asked.push(reason)
      return sensor.finger === 'recognised'
    },
  }
  return sensor
}
