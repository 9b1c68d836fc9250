/*
 * Signs short-lived tokens about subscriptions and gives out the public key to check them. Both go
 * through signingKey, which keeps a single key pair sealed in the database, so tokens and
 * published key belong together.
 */
import { createPrivateKey, createPublicKey, generateKeyPairSync, type KeyObject, sign } from 'node:crypto'
import type { Call } from '../../http/resource.ts'
import type { Actor } from '../drive/core/Entry.ts'

const LIFE_SECONDS = 15 * 60

type Keeper = Pick<Call, 'db' | 'vault'>

/** Tells a publisher's site, for a short while, that this user subscribes to this product. */
export function issueToken(call: Call & Actor, productId: string) {
  // Token times are in seconds, while `call.now` and the returned expiration are in milliseconds,
  // hence the division and the later multiplication.
  const iat = Math.floor(call.now / 1000)
  const exp = iat + LIFE_SECONDS
  const claims = { iss: call.settings.publicUrl ?? call.origin, sub: call.user.id, aud: productId, iat, exp }
  const signed = [{ alg: 'EdDSA', typ: 'JWT' }, claims]
    .map((part) => Buffer.from(JSON.stringify(part)).toString('base64url'))
    .join('.')
  // Ed25519 hashes internally, so no digest is named. The signature covers the exact encoded text
  // that is sent.
  const signature = sign(null, Buffer.from(signed), signingKey(call)).toString('base64url')
  return { jwtToken: `${signed}.${signature}`, tokenExpiration: exp * 1000 }
}

/** What a publisher checks the tokens with. */
export function publicKey(keeper: Keeper) {
  const key = createPublicKey(signingKey(keeper))
  return { jwk: key.export({ format: 'jwk' }), pem: key.export({ format: 'pem', type: 'spki' }) }
}

/** It is made when it is first needed. */
function signingKey({ db, vault }: Keeper): KeyObject {
  const stored = db.value<string>('SELECT sealed FROM subscription_key')
  if (stored) return createPrivateKey(vault.unseal(stored))
  const { privateKey } = generateKeyPairSync('ed25519')
  const sealed = vault.seal(String(privateKey.export({ format: 'pem', type: 'pkcs8' })))
  // The fixed id keeps one key. Replacing the row would make tokens signed before fail against the
  // new public key.
  db.run('INSERT INTO subscription_key (id, sealed) VALUES (1, ?)', sealed)
  return privateKey
}
