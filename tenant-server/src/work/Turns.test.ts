import { setImmediate } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { Turns } from './Turns.ts'

test('nobody waits behind all that another has sent', async () => {
  const turns = new Turns(1)
  const done: string[] = []
  const send = (task: string) =>
    turns.take(async () => {
      await setImmediate()
      done.push(task)
    }, task[0])
  await Promise.all(['a1', 'a2', 'a3', 'a4', 'b1', 'b2', 'c1'].map(send))
  expect(done.join(' ')).toBe('a1 b1 c1 a2 b2 a3 a4')
})
