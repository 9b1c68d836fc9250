/*
 * Checks, with bare emitters in place of sockets and responses, whose connection is ended when
 * unread answers exceed 400 MB.
 */
import { EventEmitter } from 'node:events'
import type { ServerResponse } from 'node:http'
import { expect, test } from 'vitest'
import { UnreadAnswers } from './UnreadAnswers.ts'

const MB = 1024 ** 2

class Reader extends EventEmitter {
  destroyed = false

  destroy(): void {
    this.destroyed = true
    this.emit('close')
  }
}

test('who has left answers unread for the longest goes once these fill the memory', () => {
  const unread = new UnreadAnswers()
  const readers = [new Reader(), new Reader(), new Reader()] as const
  const answer = (socket: Reader, size: number) => {
    const response = Object.assign(new EventEmitter(), { req: { socket } })
    unread.add(response as unknown as ServerResponse, size * MB)
    return response
  }
  const gone = () => readers.map(({ destroyed }) => destroyed)
  const [honest, script, other] = readers
  const read = answer(honest, 30)
  for (let times = 0; times < 9; times++) answer(script, 40)
  // Taken out and counted anew, the honest reader now stands behind the script, and 360 + 30 MB is
  // still within the limit.
  read.emit('finish')
  answer(honest, 30)
  expect(gone()).toEqual([false, false, false])
  answer(other, 30)
  expect(gone()).toEqual([false, true, false])
  // The script's 360 MB no longer count, so 30 + 30 + 320 = 380 MB ends nobody else.
  for (let times = 0; times < 8; times++) answer(other, 40)
  expect(gone()).toEqual([false, true, false])
})
