import { expect, test, vi } from 'vitest'
import { Shares } from './Shares.ts'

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
  expect(send('Bo', 'hello', 1)).toBeUndefined()
  const others = ['one', 'two', 'hello']
  expect(done).toEqual(others)
  await Promise.all(flood)
  expect(done).toEqual([...others, 'three', 'four', 'five'])
})

test('what costs others more than this server counts as more', async () => {
  vi.spyOn(performance, 'now').mockReturnValue(0)
  const shares = new Shares()
  const say = () => shares.take('Ada', () => {}, 5)
  expect([say(), say(), say()]).toEqual([undefined, undefined, expect.any(Promise)])
})
