import { type JsonMap, readJsonMap } from '@/core/json'
import type { Platform } from '@/platform'
import type { KeptKey } from '@/platform/preferences'
import type { SecureStorageService } from '@/platform/secrets'
import type { Tabs } from '@/platform/tabs'

/** Whoever compares and writes the session does it under this lock, and never waits for the server in it. */
export async function changeSession<T>(tabs: Tabs, work: () => Promise<T>): Promise<T> {
  return (await tabs.withLock('session-store', work)) as T
}

/** Changes whenever somebody signs in or out, or works under another role, in any tab. */
export const STORED_USER = 'user_data'

export const readAuthToken = (storage: SecureStorageService) => storage.read('auth_token')
export const writeAuthToken = (storage: SecureStorageService, token: string) =>
  storage.write('auth_token', token)

export const readRefreshToken = (storage: SecureStorageService) => storage.read('auth_refresh_token')
export const writeRefreshToken = (storage: SecureStorageService, token: string) =>
  storage.write('auth_refresh_token', token)

export const readCustomServerUrl = (storage: SecureStorageService) => storage.read('custom_server_url')
export const deleteCustomServerUrl = (storage: SecureStorageService) => storage.delete('custom_server_url')

/** None when nothing readable is stored; rejects when the store itself fails. */
export async function readStoredUser(storage: SecureStorageService): Promise<JsonMap | null> {
  return readJsonMap(await storage.read(STORED_USER))
}

export const writeStoredUser = (storage: SecureStorageService, user: JsonMap) =>
  storage.write(STORED_USER, JSON.stringify(user))

/** Tries every deletion, and rejects afterwards if one has failed. The stored fingerprint sign-in stays. */
export async function clearSession({
  secrets,
  preferences,
}: Pick<Platform, 'secrets' | 'preferences'>): Promise<void> {
  await allTried([
    () => secrets.delete('auth_token'),
    () => secrets.delete('auth_refresh_token'),
    () => secrets.delete(STORED_USER),
    () => secrets.delete('session_password'),
    () => preferences.remove('global_sync_locked'),
    () => preferences.remove('global_sync_lock_time'),
  ])
}

const REFUSED: KeptKey = 'session_refused'

/** Ends a session that the school no longer accepts. People are told so until somebody signs in. */
export async function endRefusedSession(device: Pick<Platform, 'secrets' | 'preferences'>): Promise<void> {
  await allTried([() => device.preferences.set(REFUSED, true), () => clearSession(device)])
}

export const wasRefused = async ({ preferences }: Pick<Platform, 'preferences'>): Promise<boolean> =>
  (await preferences.flag(REFUSED)) === true

export const forgetRefusal = ({ preferences }: Pick<Platform, 'preferences'>) => preferences.remove(REFUSED)

/** Runs all steps one after the other, even after a failure. Rejects at the end if one has failed. */
export async function allTried(steps: readonly (() => Promise<unknown>)[]): Promise<void> {
  const failures: unknown[] = []
  for (const step of steps) {
    try {
      await step()
    } catch (error) {
      failures.push(error)
    }
  }
  if (failures.length) throw new AggregateError(failures, failures.map(String).join('; '))
}
