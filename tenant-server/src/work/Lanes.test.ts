/*
 * Sends three learners' tasks and then a teacher's through lanes with one place each. The
 * teacher's begins beside the first learner's, so it ends second although it was sent last.
 */
import { setImmediate } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { Lanes } from './Lanes.ts'
import { workingFor } from './workingFor.ts'

test('a teacher waits for none of many learners', async () => {
  const lanes = new Lanes()
  const done: string[] = []
  const send = (name: string) =>
    workingFor.run({ name, isStaff: name === 'teacher' }, () =>
      lanes.take(async () => {
        await setImmediate()
        done.push(name)
      }),
    )
  await Promise.all(['a', 'b', 'c', 'teacher'].map(send))
  expect(done).toEqual(['a', 'teacher', 'b', 'c'])
})
