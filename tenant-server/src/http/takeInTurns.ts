import type { IncomingMessage, ServerResponse } from 'node:http'

/** Bytes after which a body waits for its next turn, and how many such go on in each turn of the program's loop. */
const LONG = 64 * 1024
const AT_ONCE = 16

const waiting: IncomingMessage[] = []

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
    if (waiting.push(request) === 1) setImmediate(goOn)
  })
}

/** Has the rest come in turns that nobody has read before the answer, such as a refusal. A browser sends all of it first. */
export function takeRestInTurns(request: IncomingMessage, response: ServerResponse): void {
  // Once the answer has left, Node.js would take in what is left by itself.
  response.once('prefinish', () => request.complete || takeInTurns(request))
}

function goOn(): void {
  for (const request of waiting.splice(0, AT_ONCE)) request.resume()
  if (waiting.length > 0) setImmediate(goOn)
}
