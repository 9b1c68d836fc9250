import type { IncomingMessage, ServerResponse } from 'node:http'
import { Transform } from 'node:stream'
import { nextTurn } from '../work/nextTurn.ts'
import { workingFor } from '../work/workingFor.ts'

/** Bytes after which what somebody sends waits for its next turn, in however small packets they come, and how many such go on in each turn of the program's loop. */
export const LONG = 64 * 1024
const AT_ONCE = 32
/** Bytes that take as long as any piece. A browser's own packets are longer. */
const SHORTEST = 1024

/** What may go on, by whose it is. First stands whoever has waited for the longest. */
const waiting = new Map<unknown, (() => void)[]>()
let isGoingOn = false

/**
 * Takes in a long body a piece at a time, and only some pieces of all such bodies. Node.js would else read megabytes of each
 * connection before it lets in a single new one.
 */
export function takeInTurns(request: IncomingMessage): void {
  const person = workingFor.getStore()?.name ?? request
  let size = 0
  request.on('data', (piece: Buffer) => {
    size += Math.max(piece.length, SHORTEST)
    if (size < LONG) return
    size = 0
    request.pause()
    awaitTurn(() => request.resume(), person)
  })
}

/** The same for what goes on to a slower place, such as a disk, and can only be held back on its way. */
export function inTurns(): Transform {
  const person = workingFor.getStore()?.name
  let size = 0
  const pieces = new Transform({
    transform(piece: Buffer, _, pass) {
      size += Math.max(piece.length, SHORTEST)
      if (size < LONG) return pass(null, piece)
      size = 0
      awaitTurn(() => pass(null, piece), person ?? pieces)
    },
  })
  return pieces
}

/** For whoever has paused: calls back when the next piece may come. People take turns, over however many connections they send. */
export function awaitTurn(resume: () => void, person: unknown = resume): void {
  const own = waiting.get(person)
  if (own) own.push(resume)
  else waiting.set(person, [resume])
  if (!isGoingOn) void goOn()
}

/** The same for what nobody reads, as after a refusal: a browser sends all of it before it takes the answer. */
export function takeRestInTurns(request: IncomingMessage, response: ServerResponse): void {
  // Once the answer has left, Node.js would take in what is left by itself.
  response.once('prefinish', () => request.complete || takeInTurns(request))
}

async function goOn(): Promise<void> {
  isGoingOn = true
  while (waiting.size > 0) {
    await nextTurn()
    for (let count = 0; count < AT_ONCE; count++) takeNext()?.()
  }
  isGoingOn = false
}

function takeNext(): (() => void) | undefined {
  const [next] = waiting
  if (!next) return undefined
  const [person, own] = next
  const resume = own.shift()
  waiting.delete(person)
  if (own.length > 0) waiting.set(person, own)
  return resume
}
