import type { IncomingMessage } from 'node:http'
import { DEEPEST_JSON, nestsDeeperThan } from '../codec/nestsDeeperThan.ts'
import { refusal } from './refusal.ts'

/** The text of a request's body; refuses one that is longer than `limit` bytes. */
export function readBody(request: IncomingMessage, limit: number): Promise<string> {
  return new Promise((resolve, reject) => {
    const pieces: Buffer[] = []
    let size = 0
    request.on('data', (piece: Buffer) => {
      size += piece.length
      // The rest still has to arrive, so that the connection is free for the answer, but it isn't kept.
      if (size <= limit) pieces.push(piece)
    })
    request.on('end', () => {
      if (size > limit) reject(refusal(400, 'error.request.too.large'))
      else resolve(Buffer.concat(pieces).toString('utf8'))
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
