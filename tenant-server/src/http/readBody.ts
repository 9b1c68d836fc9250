import type { IncomingMessage } from 'node:http'
import { DEEPEST_JSON, nestsDeeperThan } from '#foundation/records/nestsDeeperThan.ts'
import type { HeldBody } from './HeldBody.ts'
import { refusal } from './refusal.ts'
import { takeInTurns } from './takeInTurns.ts'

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
    })
    // A class waits for its teacher.
    if (held.kind !== 'staff') takeInTurns(request)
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
