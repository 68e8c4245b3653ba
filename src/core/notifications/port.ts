import type { SchoolApi } from '@/core/api/contract'
import { platformProvider } from '@/core/device'
import { provider } from '@/core/state'
import type { PushMessaging } from '@/platform/push'

/** Tells the school where this device receives its push messages; does nothing where push is off. */
export type RegisterFcmToken = (api: SchoolApi) => Promise<void>

export const registerFcmTokenProvider = provider<RegisterFcmToken>(watch => {
  const { push } = watch(platformProvider)
  return api => registerFcmToken(push, api)
})

const unconfigured = 'Please configure a valid google-services.json to enable push notifications.'

async function registerFcmToken(push: PushMessaging, api: SchoolApi): Promise<void> {
  if (!push.isStarted) {
    console.debug('⚠️ [FCM Registration] Skipped: Firebase is not initialized')
    return
  }
  if (!push.isConfigured) {
    console.debug(`⚠️ [FCM Registration] Skipped: Using a dummy or empty Firebase API key. ${unconfigured}`)
    return
  }
  try {
    const fcmToken = await push.token()
    if (!fcmToken) {
      console.debug('⚠️ [FCM Token] Token is null, cannot register device')
      return
    }
    console.debug('[FCM Token] Token is present')
    const answer = await api.apiPost('auth/register-device', {
      fcmToken,
      deviceInfo: 'Android Native Device',
    })
    if (answer) console.debug('🚀 [FCM Registration] Device token successfully registered to server')
    else console.warn('⚠️ [FCM Registration] Server rejected/empty response')
  } catch (error) {
    const isKeyRefused = /api[ _-]key/i.test(String(error))
    if (isKeyRefused)
      console.warn(`⚠️ [FCM Registration] Skipped: Firebase API Key is invalid or dummy. ${unconfigured}`)
    else console.warn(`❌ [FCM Registration] Failed to register token: ${error}`)
  }
}
