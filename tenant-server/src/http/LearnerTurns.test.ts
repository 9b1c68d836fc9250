/*
 * Checks the order in which strangers and staff get their work done, on a mocked clock that each
 * piece of work moves on by 50 ms.
 */
import { expect, test, vi } from 'vitest'
import { LearnerTurns } from './LearnerTurns.ts'
import type { Route } from './resource.ts'

test('a flood of strangers who ask for one thing holds up nobody else', async () => {
  let clock = 0
  vi.spyOn(performance, 'now').mockImplementation(() => clock)
  const turns = new LearnerTurns()
  const preview: Route = { access: 'public', answer: () => undefined }
  // A copy is another object, and strangers share by route object, so signing in counts apart from
  // the preview.
  const signIn: Route = { ...preview }
  const done: string[] = []
  const ask = (kind: 'stranger' | 'staff', route: Route, name: string) =>
    turns.take({ kind, name: undefined, session: undefined }, 'reading', route, async () => {
      clock += 50
      done.push(name)
    })
  const flood = ['one', 'two', 'three'].map((name) => ask('stranger', preview, name))
  const others = [ask('stranger', signIn, 'signs in'), ask('staff', preview, 'a teacher')]
  // Staff work starts within the call itself, before anything is awaited.
  expect(done).toEqual(['a teacher'])
  await Promise.all([...flood, ...others])
  expect(done.slice(1)).toEqual(['one', 'signs in', 'two', 'three'])
})
