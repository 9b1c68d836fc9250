import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { logService } from '#common/LogService.ts'
import type { Shell } from '../shell.ts'

const algorithm = 'aes-256-gcm'
const ivLength = 12
const tagLength = 16

/** Texts that only the same user of this computer can read again. */
export interface Protection {
  /** Nothing where the system keeps no keys: such a text must not be stored. */
  protect(text: string): Promise<string | undefined>
  /** Nothing for a text that was protected by another user or another computer, or changed since. */
  reveal(protectedText: string): Promise<string | undefined>
}

export interface KeyStore {
  getPassword(): Promise<string | null | undefined>
  setPassword(password: string): Promise<void>
}

export function registerProtection({ services }: Pick<Shell, 'services'>): void {
  const protection = createProtection(systemKeyStore)
  services.provide<Protection>('protection', ['shell'], () => protection)
}

export function createProtection(openKeyStore: () => Promise<KeyStore>): Protection {
  let key: Promise<Buffer> | undefined
  const getKey = () => {
    key ??= readKey(openKeyStore).catch((error) => {
      // The key store may open later, when the user unlocks it.
      key = undefined
      throw error
    })
    return key
  }
  return {
    async protect(text) {
      try {
        const iv = randomBytes(ivLength)
        const cipher = createCipheriv(algorithm, await getKey(), iv)
        const content = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
        return Buffer.concat([iv, cipher.getAuthTag(), content]).toString('base64')
      } catch (error) {
        logService.warn('protection -> protect: the system keeps no key for us', error)
        return undefined
      }
    },
    async reveal(protectedText) {
      try {
        const bytes = Buffer.from(protectedText, 'base64')
        const decipher = createDecipheriv(algorithm, await getKey(), bytes.subarray(0, ivLength))
        decipher.setAuthTag(bytes.subarray(ivLength, ivLength + tagLength))
        return decipher.update(bytes.subarray(ivLength + tagLength), undefined, 'utf8') + decipher.final('utf8')
      } catch (error) {
        logService.warn('protection -> reveal', error)
        return undefined
      }
    },
  }
}

async function readKey(openKeyStore: () => Promise<KeyStore>): Promise<Buffer> {
  const store = await openKeyStore()
  // The store may ask the user first. A thread waits for the answer, and a plain exit would wait for that thread.
  const leave = () => process.kill(process.pid, 'SIGKILL')
  process.on('exit', leave)
  try {
    const kept = await store.getPassword()
    if (kept) return Buffer.from(kept, 'base64')
    const drawn = randomBytes(32)
    await store.setPassword(drawn.toString('base64'))
    return drawn
  } finally {
    process.off('exit', leave)
  }
}

/** Opens only for the user who is logged on. On Linux another store would forget the key when the computer restarts. */
async function systemKeyStore(): Promise<KeyStore> {
  const { AsyncEntry } = await import('@napi-rs/keyring')
  return new AsyncEntry('Orvanta Desktop', 'sign-in', { linux: { store: 'secret-service' } })
}
