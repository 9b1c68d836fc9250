import type { IncomingMessage } from 'node:http'
import { DEEPEST_JSON, nestsDeeperThan } from '#foundation/records/nestsDeeperThan.ts'
import { refusal } from './refusal.ts'

/** The text of a request's body; refuses one that is longer than `limit` bytes. */
export function readBody(request: IncomingMessage, limit: number): Promise<string> {
  return new Promise((resolve, reject) => {
    // Its room is there from the start, since joining the pieces of a long one at its end would hold others up.
    let body = Buffer.allocUnsafe(Math.min(Number(request.headers['content-length'] ?? 0), limit))
    let size = 0
    request.on('data', (piece: Buffer) => {
      const end = size + piece.length
      // The rest still has to arrive, so that the connection is free for the answer, but it isn't kept.
      if (end <= limit) {
        if (end > body.length) body = Buffer.concat([body], 2 * end)
        piece.copy(body, size)
      }
      size = end
    })
    request.on('end', () => {
      if (size > limit) reject(refusal(400, 'error.request.too.large'))
      else resolve(body.toString('utf8', 0, size))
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
