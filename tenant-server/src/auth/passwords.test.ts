import { expect, test } from 'vitest'
import { checkPassword, hashPassword } from './passwords.ts'

test('a crowd that signs up keeps no sign-in waiting', async () => {
  let hashed = 0
  const crowd = Promise.all(Array.from({ length: 20 }, () => hashPassword('marble42', 12).then(() => hashed++)))
  await checkPassword('marble42', null, 4)
  expect(hashed).toBeLessThan(5)
  await crowd
})
