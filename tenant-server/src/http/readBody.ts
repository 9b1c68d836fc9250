import type { IncomingMessage } from 'node:http'
import { DEEPEST_JSON, nestsDeeperThan } from '#foundation/records/nestsDeeperThan.ts'
import type { HeldBody } from './HeldBody.ts'
import { refusal } from './refusal.ts'

/**
 * Bytes after which a learner's body waits for its next turn, and how many such go on in each turn of the program's loop.
 * Node.js would else read megabytes of each connection before it lets in a single new one.
 */
const LONG = 64 * 1024
const AT_ONCE = 16
const waiting: IncomingMessage[] = []

/** The text of a request's body; refuses one that is longer than `limit` bytes. */
export function readBody(
  request: IncomingMessage,
  limit: number,
  held: Pick<HeldBody, 'grow' | 'kind'>,
): Promise<string> {
  return new Promise((resolve, reject) => {
    const announced = Number(request.headers['content-length'] ?? Infinity)
    // Joining the pieces of a long one at its end would hold others up.
    let body = Buffer.alloc(0)
    let size = 0
    request.on('data', (piece: Buffer) => {
      const end = size + piece.length
      // The rest still has to arrive, so that the connection is free for the answer, but it isn't kept.
      if (end <= limit) {
        if (end > body.length) {
          const larger = Buffer.allocUnsafe(Math.min(2 * end, announced, limit))
          body.copy(larger, 0, 0, size)
          held.grow(larger.length - body.length)
          body = larger
        }
        piece.copy(body, size)
      }
      size = end
      // A class waits for its teacher.
      if (size < LONG || held.kind === 'staff') return
      request.pause()
      if (waiting.push(request) === 1) setImmediate(goOn)
    })
    request.on('end', () => {
      if (size > limit) return reject(refusal(400, 'error.request.too.large'))
      const text = body.toString('utf8', 0, size)
      // A single sign beyond ASCII may have all of them take two bytes.
      held.grow((text.length === size ? size : 2 * text.length) - body.length)
      resolve(text)
    })
    request.on('error', reject)
  })
}

function goOn(): void {
  for (const request of waiting.splice(0, AT_ONCE)) request.resume()
  if (waiting.length > 0) setImmediate(goOn)
}

/** The record in a JSON body; many requests have none, which counts as an empty record. */
export function parseBody(text: string): unknown {
  if (text.trim() === '') return {}
  if (nestsDeeperThan(DEEPEST_JSON, text)) throw refusal(400, 'error.invalid.request')
  try {
    return JSON.parse(text)
  } catch {
    throw refusal(400, 'error.invalid.request')
  }
}
