/*
 * Starts reads that overlap and settles them in another order than they began.
 */
import { expect, test } from 'vitest'
import { NewestRead } from './NewestRead.ts'

test('only the newest read answers, and only its failure is told', async () => {
  const reads = new NewestRead()
  let resolveFirst = (_: string) => {}
  let failSecond = (_: Error) => {}
  const first = reads.run(() => new Promise<string>((resolve) => (resolveFirst = resolve)))
  const second = reads.run(() => new Promise<string>((_, reject) => (failSecond = reject)))
  const third = reads.run(() => 'new')
  // Both older reads settle after the third has begun, so even this failure becomes undefined
  // instead of a rejection.
  failSecond(new Error('late'))
  resolveFirst('old')
  expect(await Promise.all([first, second, third])).toEqual([undefined, undefined, { answer: 'new' }])

  await expect(reads.run(() => Promise.reject(new Error('no network')))).rejects.toThrow('no network')
  const dropped = reads.run(() => 'gone')
  // The count rises before the awaited answer is looked at, so even an immediate one is discarded.
  reads.drop()
  expect(await dropped).toBeUndefined()
})
