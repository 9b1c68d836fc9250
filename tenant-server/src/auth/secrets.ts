import { createHash, randomBytes } from 'node:crypto'

/** A secret that nobody guesses, as text for a cookie or a body. Only its hash is ever stored. */
export function newSecret(): string {
  return randomBytes(32).toString('base64url')
}

export function hashSecret(secret: string): string {
  return createHash('sha256').update(secret).digest('base64url')
}
