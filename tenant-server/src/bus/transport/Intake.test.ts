/*
 * Drives an Intake without any socket: `inTurn` only stores the work, and the test decides when it
 * runs. A frame's turn reads it and queues a further turn for each message, so a text waits twice.
 * What is held, and whether the connection is cut, is checked along the way.
 */
import { setImmediate } from 'node:timers/promises'
import { expect, onTestFinished, test, vi } from 'vitest'
import { HeldMemory } from '../../http/HeldMemory.ts'
import { Intake } from './Intake.ts'

test('what a page has sent counts until its turn, also after it has closed, but not once its memory was needed', () => {
  const memory = new HeldMemory()
  onTestFinished(() => memory.close())
  const waiting: (() => void)[] = []
  const take = vi.fn()
  const inTurn = (work: () => void) => new Promise<void>((end) => waiting.push(() => end(work())))
  const open = () => {
    const listener = { inTurn, take, end: () => {}, kindOf: () => 'guest' as const }
    return new Intake({ memory, listener, unread: () => 0 }, () => {}, 1000)
  }
  const [closed, hoarder] = [open(), open()]
  closed.take('["closed"]')
  hoarder.take(`["${'a'.repeat(1000)}é"]`)
  hoarder.take(`["${'a'.repeat(1000)}"]`)
  // One sign beyond ASCII makes all of a text's take two bytes.
  expect(hoarder.held).toBeGreaterThan(5000)
  // This turn swaps the frame's 2 * 1005 + 1000 = 3010 bytes for the 2 * 1001 + 1000 = 3002 of its
  // message. With 2004 for the second frame, 5014 become 5006.
  waiting.splice(1, 1)[0]!()
  expect(hoarder.held).toBeGreaterThan(5000)
  closed.end()
  expect(closed.held).toBeGreaterThan(0)
  hoarder.letGo()
  // The loop also reaches turns added while it runs, such as that of the message in the closed
  // page's frame. The hoarder's find their texts gone.
  for (const work of waiting) work()
  expect(take.mock.calls).toEqual([['closed']])
})

test.each([
  ['a stranger’s', 'stranger', 300],
  ['a guest’s', 'guest', 1000],
] as const)('%s connection is cut when thousands of messages wait, in however few frames', async (_, kind, most) => {
  const memory = new HeldMemory()
  onTestFinished(() => memory.close())
  const countCuts = async (frames: string[]) => {
    const cut = vi.fn()
    const turns: (() => void)[] = []
    const inTurn = (work: () => void) => new Promise<void>((done) => turns.push(() => done(work())))
    const listener = { inTurn, take: () => {}, end: () => {}, kindOf: () => kind }
    const intake = new Intake({ memory, listener, unread: () => 0 }, cut, 1000)
    for (const frame of frames) void intake.take(frame)
    while (turns.length > 0) {
      for (const takeTurn of turns.splice(0)) takeTurn()
      await setImmediate()
    }
    intake.end()
    return cut.mock.calls.length
  }
  expect(await countCuts(Array(most).fill('[""]'))).toBe(0)
  expect(await countCuts(Array(most + 1).fill('[""]'))).toBe(1)
  // Twenty frames may wait, but each turn trades one for 30 or 100 messages, so the tenth goes
  // past the limit.
  expect(await countCuts(Array(20).fill(JSON.stringify(Array(most / 10).fill(''))))).toBe(1)
})
