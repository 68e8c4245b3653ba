import { deviceStore, type SealedText, watchEntry } from './device-store'
import { Listeners } from './listeners'

/** The encrypted store: its key cannot be exported from the device. */
export interface SecureStorageService {
  /** Rejects when the stored text can no longer be decrypted. */
  read(key: string): Promise<string | null>
  write(key: string, value: string): Promise<void>
  delete(key: string): Promise<void>
  /** Hears changes made by every context that shares the store: this page, other tabs, the service worker. */
  watch(key: string, changed: () => void, signal: AbortSignal): void
}

export function browserSecrets(): SecureStorageService {
  const { secrets } = deviceStore
  return {
    async read(key) {
      const secret = await secrets.get(key)
      return secret ? unseal(secret) : null
    },
    async write(key, value) {
      await secrets.put(await seal(value), key)
    },
    delete: key => secrets.delete(key),
    watch: (key, changed, signal) => watchEntry(secrets, key, changed, signal),
  }
}

const keyName = 'aes-gcm'

async function seal(text: string): Promise<SealedText> {
  const iv = crypto.getRandomValues(new Uint8Array(12))
  const sealingKey = (await deviceStore.sealingKeys.get(keyName)) ?? (await createSealingKey())
  const sealed = await crypto.subtle.encrypt(
    { name: 'AES-GCM', iv },
    sealingKey,
    new TextEncoder().encode(text),
  )
  return { iv, sealed }
}

async function unseal({ iv, sealed }: SealedText): Promise<string> {
  const sealingKey = await deviceStore.sealingKeys.get(keyName)
  if (!sealingKey) throw new Error('The key of the encrypted store is gone.')
  return new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, sealingKey, sealed))
}

/** Two tabs may make a key at the same moment: the first one stored is the key of both. */
async function createSealingKey(): Promise<CryptoKey> {
  const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ])
  return deviceStore.transaction('rw', deviceStore.sealingKeys, async () => {
    const stored = await deviceStore.sealingKeys.get(keyName)
    if (!stored) await deviceStore.sealingKeys.add(made, keyName)
    return stored ?? made
  })
}

/** Holds its `entries` in memory. */
export function scriptedSecrets(initial: Readonly<Record<string, string>> = {}) {
  const entries = new Map(Object.entries(initial))
  const listeners = new Listeners<[changedKey: string]>()
  const secrets: SecureStorageService = {
    read: async key => entries.get(key) ?? null,
    async write(key, value) {
      entries.set(key, value)
      listeners.tell(key)
    },
    async delete(key) {
      entries.delete(key)
      listeners.tell(key)
    },
    watch: (key, changed, signal) =>
      listeners.add(changedKey => {
        if (changedKey === key) changed()
      }, signal),
  }
  return { ...secrets, entries }
}
