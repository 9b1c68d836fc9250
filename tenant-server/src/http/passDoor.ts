import { nextTurn } from '../work/nextTurn.ts'

/** Milliseconds for which requests are let in, at least, during one turn of the program's loop. */
const SHORTEST = 5

const waiting: (() => void)[] = []

/**
 * Waits until a request may begin. In each turn of its loop, Node.js lets in a single new connection, after it has done all that
 * came over the open ones: while everybody in the school asks, a class at the door would wait for minutes. Beside long work,
 * which has its share of each turn, requests get as much time: a few at a time would all wait for seconds.
 */
export function passDoor(): Promise<void> {
  return new Promise((begin) => {
    if (waiting.push(begin) === 1) void letIn()
  })
}

async function letIn(): Promise<void> {
  while (waiting.length > 0) {
    const before = performance.now()
    await nextTurn()
    const start = performance.now()
    const end = start + Math.max(SHORTEST, start - before)
    do {
      waiting[0]!()
      // Whoever has begun does all that needs no waiting before the next tick.
      await new Promise<void>((done) => process.nextTick(done))
      waiting.shift()
    } while (waiting.length > 0 && performance.now() < end)
  }
}
