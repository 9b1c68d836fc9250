import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs'

const CIPHER = 'aes-256-gcm'
const BYTES = { key: 32, nonce: 12, tag: 16 }

/** Encrypts what the server must be able to read again, such as a provider's token: a copy of the store shows none. */
export class Vault {
  private readonly key: Buffer

  /** The key lies in this file, which is made if need be. Without a file it lasts as long as the program. */
  constructor(keyFile?: string) {
    this.key = keyFile ? readKey(keyFile) : randomBytes(BYTES.key)
  }

  /** The text to store for a secret. */
  seal(secret: string): string {
    return this.sealToBytes(secret).toString('base64url')
  }

  /** The same for long secrets, which are stored sooner as bytes. */
  sealToBytes(secret: string): Buffer {
    const nonce = randomBytes(BYTES.nonce)
    const cipher = createCipheriv(CIPHER, this.key, nonce)
    const hidden = [cipher.update(secret, 'utf8'), cipher.final()]
    return Buffer.concat([nonce, cipher.getAuthTag(), ...hidden])
  }

  /** Fails when the text was changed, or sealed with another key. */
  unseal(sealed: string | Buffer): string {
    const bytes = typeof sealed === 'string' ? Buffer.from(sealed, 'base64url') : sealed
    const start = BYTES.nonce + BYTES.tag
    try {
      const cipher = createDecipheriv(CIPHER, this.key, bytes.subarray(0, BYTES.nonce), { authTagLength: BYTES.tag })
      cipher.setAuthTag(bytes.subarray(BYTES.nonce, start))
      return Buffer.concat([cipher.update(bytes.subarray(start)), cipher.final()]).toString('utf8')
    } catch (cause) {
      throw new Error("A stored secret doesn't fit the key beside the store. Was the key file replaced?", { cause })
    }
  }
}

function readKey(file: string): Buffer {
  if (!existsSync(file)) {
    writeFileSync(`${file}.part`, randomBytes(BYTES.key).toString('base64'), { mode: 0o600, flush: true })
    renameSync(`${file}.part`, file)
  }
  const key = Buffer.from(readFileSync(file, 'utf8'), 'base64')
  if (key.length !== BYTES.key) throw new Error(`${file} holds no key. Put the school's own key file back.`)
  return key
}
