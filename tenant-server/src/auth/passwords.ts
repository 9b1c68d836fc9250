import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { Turns } from '../work/Turns.ts'

/** scrypt's cost as a power of two: a sign-in takes about a tenth of a second and 16 MB. */
export const PASSWORD_COST = 14

const BLOCK = 8
const ROUNDS = 5
const LENGTH = 32

/**
 * Hashing shares four threads with reading files: pages are still served while a whole school signs in. What it is for
 * takes turns, so that nobody's sign-in waits behind a crowd that signs up or changes passwords.
 */
const turns = new Turns(2)

type Purpose = 'sign-in' | 'change' | 'new'

/** The text to store for a password. It names its own cost, so that a later, higher one leaves old hashes valid. */
export async function hashPassword(password: string, cost: number): Promise<string> {
  const salt = randomBytes(16)
  const hash = await derive(password, salt, cost, 'new')
  return [cost, salt.toString('base64url'), hash.toString('base64url')].join('$')
}

/** Whether the password is the stored one. Without a stored one it takes as long and says no. */
export async function checkPassword(
  password: string,
  stored: string | null,
  cost: number,
  purpose: Purpose = 'change',
): Promise<boolean> {
  if (stored === null) {
    await derive(password, randomBytes(16), cost, purpose)
    return false
  }
  const [storedCost = '', salt = '', hash = ''] = stored.split('$')
  const expected = Buffer.from(hash, 'base64url')
  const given = await derive(password, Buffer.from(salt, 'base64url'), Number(storedCost), purpose)
  return given.length === expected.length && timingSafeEqual(given, expected)
}

function derive(password: string, salt: Buffer, cost: number, purpose: Purpose): Promise<Buffer> {
  const options = { N: 2 ** cost, r: BLOCK, p: ROUNDS, maxmem: 256 * BLOCK * 2 ** cost }
  return turns.take(
    () =>
      new Promise((resolve, reject) => {
        scrypt(password.normalize('NFC'), salt, LENGTH, options, (error, key) => (error ? reject(error) : resolve(key)))
      }),
    purpose,
  )
}
