import type { Platform } from '@/platform'
import { clearSession, readStoredUser } from './store'
import { parseUser, type UserModel } from './user'

/**
 * Who was signed in when the application was closed. A store that cannot be read any more is cleared; a user
 * that cannot be read stays as stored, and counts as none.
 */
export async function loadStoredUser(
  platform: Pick<Platform, 'secrets' | 'preferences'>,
  storeProblem = '⚠️ [Startup] Secure storage read error, clearing session: ',
): Promise<UserModel | null> {
  const stored = await readStoredUser(platform.secrets).catch(async error => {
    console.warn(`${storeProblem}${error}`)
    await clearSession(platform).catch(() => {})
    return null
  })
  try {
    return stored && parseUser(stored)
  } catch (error) {
    console.warn(`⚠️ [Startup] Failed to parse preloaded userData: ${error}`)
    return null
  }
}
