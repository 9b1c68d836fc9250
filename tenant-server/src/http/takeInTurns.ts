import type { IncomingMessage, ServerResponse } from 'node:http'

/** Bytes after which what somebody sends waits for its next turn, and how many such go on in each turn of the program's loop. */
export const LONG = 64 * 1024
const AT_ONCE = 16

const waiting: (() => void)[] = []

/**
 * Takes in a long body a piece at a time, and only some pieces of all such bodies. Node.js would else read megabytes of each
 * connection before it lets in a single new one.
 */
export function takeInTurns(request: IncomingMessage): void {
  let size = 0
  request.on('data', (piece: Buffer) => {
    size += piece.length
    if (size < LONG) return
    request.pause()
    awaitTurn(() => request.resume())
  })
}

/** For whoever has paused: calls back when the next piece may come. */
export function awaitTurn(resume: () => void): void {
  if (waiting.push(resume) === 1) setImmediate(goOn)
}

/** The same for what nobody reads, as after a refusal: a browser sends all of it before it takes the answer. */
export function takeRestInTurns(request: IncomingMessage, response: ServerResponse): void {
  // Once the answer has left, Node.js would take in what is left by itself.
  response.once('prefinish', () => request.complete || takeInTurns(request))
}

function goOn(): void {
  for (const resume of waiting.splice(0, AT_ONCE)) resume()
  if (waiting.length > 0) setImmediate(goOn)
}
