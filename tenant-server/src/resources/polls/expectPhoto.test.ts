/*
 * Fills a session's room with unfinished photos of two learners and checks whose are broken off.
 */
import { expect, test } from 'vitest'
import { attend, startClass } from '../../bus/testBus.ts'
import { startTestServer } from '../../testServer.ts'
import { expectPhoto } from './expectPhoto.ts'

const PHOTO = 5_000_000

test('half-sent photos leave room on the disk, and those of a script give way to a class’s', async () => {
  const server = await startTestServer()
  await startClass(server)
  const pupils = await Promise.all(['Maya', 'Noor'].map((userName) => attend(server, server.visitor(), { userName })))
  const coming = pupils.map(() => new Set<number>())
  const [begin, beginAsOther] = pupils.map(({ ask }, at) => (number: number) => {
    const sender = { db: server.db, now: server.now(), headers: { cookie: ask.readCookies() }, user: null }
    coming[at]!.add(number)
    return expectPhoto(sender, PHOTO, () => coming[at]!.delete(number))
  })
  const ends = Array.from({ length: 35 }, (_, number) => beginAsOther!(number))
  for (let number = 0; number < 1000; number++) ends.push(begin!(number))
  // 2,000,000,000 bytes hold 400 photos of 5,000,000. Noor's 35 stay, so 365 are left for Maya,
  // the latest of hers.
  expect(coming[1]!.size).toBe(35)
  expect(coming[0]!.size).toBe(365)
  expect(coming[0]).toContain(999)

  for (const end of ends) end()
  for (let number = 1000; number < 1400; number++) begin!(number)
  // The ends freed the room without calling breakOff, so the 365 are still in the set; 400 more
  // just fit.
  expect(coming[0]!.size).toBe(765)
})
