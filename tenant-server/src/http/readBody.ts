import type { IncomingMessage } from 'node:http'
import { refusal } from './refusal.ts'

/** The text of a request's body; refuses one that is longer than `limit` bytes. */
export async function readBody(request: IncomingMessage, limit: number): Promise<string> {
  const tooLarge = () => refusal(400, 'error.request.too.large')
  if (Number(request.headers['content-length']) > limit) throw tooLarge()
  const pieces: Buffer[] = []
  let size = 0
  for await (const piece of request as AsyncIterable<Buffer>) {
    size += piece.length
    if (size > limit) throw tooLarge()
    pieces.push(piece)
  }
  return Buffer.concat(pieces).toString('utf8')
}

/** The record in a JSON body; many requests have none, which counts as an empty record. */
export function parseBody(text: string): unknown {
  if (text.trim() === '') return {}
  try {
    return JSON.parse(text)
  } catch {
    throw refusal(400, 'error.invalid.request')
  }
}
