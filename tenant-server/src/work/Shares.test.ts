/*
 * Checks how `Shares` divides the thread between people. The clock is mocked, so a share is used
 * up only by what the work adds to the clock or charges, and not by how fast the computer is.
 */
import { AsyncLocalStorage } from 'node:async_hooks'
import { beforeEach, expect, test, vi } from 'vitest'
import { learnersTurn } from './learnersTurn.ts'
import { Shares } from './Shares.ts'

// The last test's work counts no more.
beforeEach(() => learnersTurn('learner'))

test('whoever sends much makes way for the others, and all keeps its order', async () => {
  let clock = 0
  vi.spyOn(performance, 'now').mockImplementation(() => clock)
  const shares = new Shares()
  const done: string[] = []
  const send = (person: string, message: string, milliseconds: number) =>
    shares.take(person, () => {
      clock += milliseconds
      done.push(message)
    })
  const flood = ['one', 'two', 'three', 'four', 'five'].map((message) => send('Ada', message, 8))
  const other = send('Bo', 'hello', 1)
  // Ada's share goes from 0 to 8 to 16, past the limit of 10, so `three` waits. Bo has used
  // nothing, but waits too for the limit that all have together.
  expect(done).toEqual(['one', 'two'])
  await Promise.all([...flood, other])
  expect(done).toEqual(['one', 'two', 'hello', 'three', 'four', 'five'])
})

test('what costs others counts too', () => {
  vi.spyOn(performance, 'now').mockReturnValue(0)
  const shares = new Shares()
  const say = () => shares.take('Ada', () => shares.charge('Ada', 5))
  // The clock stands still, so just the charges count: 5, then 10, which is no longer below the
  // limit.
  expect([say(), say(), say()]).toEqual([undefined, undefined, expect.any(Promise)])
})

test('what waits for somebody unknown comes before what they send once they are known', async () => {
  vi.spyOn(performance, 'now').mockReturnValue(0)
  const shares = new Shares()
  const done: string[] = []
  const say = (person: string, message: string) =>
    shares.take(person, () => {
      done.push(message)
      shares.charge(person, 10)
    })
  const waits = [say('a line', 'who I am'), say('a line', 'let me hear'), say('a line', 'please')]
  // The two that still wait move to Ada's share. Her own message finds them there and queues
  // behind them, though she has used nothing.
  shares.handOver('a line', 'Ada')
  await Promise.all([...waits, say('Ada', 'what is new?')])
  expect(done.splice(0)).toEqual(['who I am', 'let me hear', 'please', 'what is new?'])

  for (const message of ['a teacher', 'let me hear', 'please']) say('another line', message)
  shares.release('another line')
  // Nothing is awaited here: `release` has to do the work before it returns.
  expect(done).toEqual(['a teacher', 'let me hear', 'please'])
})

test('what has waited is done for whoever has asked for it', async () => {
  vi.spyOn(performance, 'now').mockReturnValue(0)
  const shares = new Shares()
  const asker = new AsyncLocalStorage<string>()
  const served: unknown[] = []
  const serve = () => {
    served.push(asker.getStore())
    shares.charge('strangers', 10)
  }
  const names = ['Ada', 'Bo', 'Cy']
  // All three share one wait, which Ada's call starts. Work that didn't keep its own context would
  // find Ada as the asker each time.
  await Promise.all(names.map((name) => asker.run(name, () => shares.take('strangers', serve))))
  expect(served).toEqual(names)
})
