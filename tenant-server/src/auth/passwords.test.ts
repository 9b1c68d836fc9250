/*
 * Starts twenty costly hashes at once and checks that a sign-in begun after them is done before
 * five have finished.
 */
import { expect, test } from 'vitest'
import { checkPassword, hashPassword } from './passwords.ts'

test.each([
  ['signs up', () => hashPassword('marble42', 12)],
  ['changes passwords', () => checkPassword('marble42', null, 12)],
])('a crowd that %s keeps no sign-in waiting', async (_, hash) => {
  let hashed = 0
  const crowd = Promise.all(Array.from({ length: 20 }, () => hash().then(() => hashed++)))
  await checkPassword('marble42', null, 4, 'sign-in')
  expect(hashed).toBeLessThan(5)
  await crowd
})
