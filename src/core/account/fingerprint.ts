import { type JsonMap, readJsonMap } from '@/core/json'
import type { UserModel } from '@/core/session/user'
import type { Biometrics } from '@/platform/biometrics'
import type { SecureStorageService } from '@/platform/secrets'

export async function isBiometricEnabled(storage: SecureStorageService): Promise<boolean> {
  return (await storage.read('biometric_enabled')) === 'true'
}

/** On a shared device the stored password may be somebody else's. */
export async function isBiometricEnabledFor(
  storage: SecureStorageService,
  { email, username }: UserModel,
  ...otherNames: string[]
): Promise<boolean> {
  if (!(await isBiometricEnabled(storage))) return false
  const owner = (await readBiometricCredentials(storage))?.email
  return !!owner && [email, username, ...otherNames].some(name => name === owner)
}

export async function readBiometricCredentials(storage: SecureStorageService): Promise<JsonMap | null> {
  return readJsonMap(await storage.read('biometric_credentials'))
}

export function saveBiometricCredentials(
  storage: SecureStorageService,
  identifier: string,
  password: string,
): Promise<void> {
  return storage.write('biometric_credentials', JSON.stringify({ email: identifier, password }))
}

/**
 * Keeps the stored password current, but only for the person who has set up the fingerprint. On a shared device nobody
 * else's password may be stored unasked.
 */
export async function renewBiometricCredentials(
  storage: SecureStorageService,
  user: UserModel,
  identifier: string,
  password: string,
): Promise<void> {
  if (!(await isBiometricEnabledFor(storage, user, identifier))) return
  await saveBiometricCredentials(storage, user.email || user.username, password)
}

export async function canUseBiometrics(biometrics: Biometrics): Promise<boolean> {
  const answers = [biometrics.isDeviceSupported(), biometrics.canCheck()]
  return (await Promise.all(answers.map(each => each.catch(() => false)))).includes(true)
}

/** A cancel, a lock-out or a missing reader is a refusal. */
export function authenticateBiometric(biometrics: Biometrics, reason: string): Promise<boolean> {
  return biometrics.authenticate(reason).catch(() => false)
}
