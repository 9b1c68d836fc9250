/*
 * Reads 100 bodies of five pieces each at the same time and counts how many pieces arrive between
 * two looks. The bodies come from a guest, since those of staff don't take turns.
 */
import type { IncomingMessage } from 'node:http'
import { Readable } from 'node:stream'
import { setImmediate } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { readBody } from './readBody.ts'

const PIECE = 'a'.repeat(64 * 1024)

test('long texts of many learners come in a few pieces at a time, so that others are let in between them', async () => {
  let pieces = 0
  const send = () => {
    const request = Object.assign(Readable.from(Array(5).fill(Buffer.from(PIECE))), { headers: {} })
    const body = readBody(request as unknown as IncomingMessage, Infinity, { kind: 'guest', grow() {} })
    request.on('data', () => pieces++)
    return body
  }
  const bodies = Promise.all(Array.from({ length: 100 }, send))
  // Each begins with one.
  let [before, most] = [100, 0]
  while (pieces < 500) {
    await setImmediate()
    // The first 100 pieces don't count: `before` starts at 100 and never falls, so the difference
    // stays at or below 0 until then.
    most = Math.max(most, pieces - before)
    before = Math.max(before, pieces)
  }
  expect(most).toBeLessThan(50)
  expect(new Set(await bodies)).toEqual(new Set([PIECE.repeat(5)]))
})
