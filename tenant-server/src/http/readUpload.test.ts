/*
 * Feeds `readUpload` a request by hand, without a network, and breaks it off in the middle of the
 * file. Staff and students are both tried because their pieces reach the form by different ways.
 */
import { IncomingMessage } from 'node:http'
import { Socket } from 'node:net'
import { setImmediate } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { startTestServer } from '../testServer.ts'
import { readUpload } from './readUpload.ts'
import { Refusal } from './refusal.ts'

test.each(['staff', 'student'] as const)(
  'an upload of %s ends when its sender leaves, also after all of it has come but a busy server hasn’t read it',
  async (kind) => {
    const { files } = await startTestServer()
    const request = new IncomingMessage(new Socket())
    request.headers['content-type'] = 'multipart/form-data; boundary=b'
    const reading = readUpload(request, files, {}, { kind, grow: () => {} })
    request.push('--b\r\nContent-Disposition: form-data; name="file"; filename="a.txt"\r\n\r\nIt was')
    await setImmediate()
    // Marks the message as fully received although its end was never read, so `readableEnded` is
    // still false when the request closes.
    request.complete = true
    request.destroy()
    await expect(reading).rejects.toBeInstanceOf(Refusal)
  },
)
