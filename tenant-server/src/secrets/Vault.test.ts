/*
 * Seals a secret with one `Vault` and opens it with others, to show that the key file alone
 * carries the key over a restart.
 */
import { statSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { temporaryFolder } from '../testServer.ts'
import { Vault } from './Vault.ts'

test('a secret is read again after a restart, but only unchanged and with its own key', () => {
  const file = join(temporaryFolder(), 'secrets.key')
  const sealed = new Vault(file).seal('Zoë’s token')
  const vault = new Vault(file)
  expect(vault.unseal(sealed)).toBe('Zoë’s token')
  expect(Buffer.from(sealed, 'base64url').includes('token')).toBe(false)
  expect(vault.seal('Zoë’s token')).not.toBe(sealed)
  // Four letters of base64url are three bytes of the hidden text, so the tag no longer fits.
  expect(() => vault.unseal(sealed.slice(0, -4))).toThrow("doesn't fit")
  // Without a file, the key is a new random one.
  expect(() => new Vault().unseal(sealed)).toThrow("doesn't fit")
  if (process.platform !== 'win32') expect(statSync(file).mode & 0o077).toBe(0)
})
