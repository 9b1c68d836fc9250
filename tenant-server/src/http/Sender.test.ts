/*
 * Checks how long a body each kind of sender may send and how many of their requests are worked on
 * at once, through a test server with a class session running. Rows that answer only when the test
 * lets them keep requests at work, so that those begun can be counted while the rest wait. The
 * later tests show what a sender is recognised by: a guest by the device and not by the name, a
 * student by the account, with turns between devices.
 */
import { expect, test, vi } from 'vitest'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { join, startClass } from '../bus/testBus.ts'
import { type Ask, startTestServer, type TestServer } from '../testServer.ts'
import { resource } from './resource.ts'

const inClass = async (ask: Ask, userName = '') => {
  await join(ask, { userName })
  return ask
}

const SENDERS = {
  'a stranger': async ({ visitor }: TestServer) => visitor(),
  'a guest in a class session': ({ visitor }: TestServer) => inClass(visitor(), 'Maya'),
  'a student': ({ signIn }: TestServer) => signIn('student1'),
  'a student in a class session': async ({ signIn }: TestServer) => inClass(await signIn('student1')),
  'a teacher': ({ signIn }: TestServer) => signIn('teacher2'),
}

const MB = 1024 * 1024

// Being in a class session raises a student's limit to that of a guest, but not the number at
// once. Strangers and staff have all 20 begun, as neither waits in a line for reading.
test.each<[sender: keyof typeof SENDERS, longest: number, atOnce: number]>([
  ['a stranger', MB / 16, 20],
  ['a guest in a class session', 4 * MB, 8],
  ['a student', MB, 8],
  ['a student in a class session', 4 * MB, 8],
  ['a teacher', MB, 20],
])('%s may send %i bytes, and has %i of 20 requests answered at once', async (name, longest, atOnce) => {
  const { promise: mayEnd, resolve: end } = withResolvers<void>()
  let atWork = 0
  const rows = resource({
    'POST /length': { access: 'public', answer: ({ text }) => text.length },
    'GET /slow': {
      access: 'public',
      answer: () => {
        atWork += 1
        return mayEnd
      },
    },
  })
  const server = await startTestServer({ moreResources: [rows] })
  await startClass(server)
  const ask = await SENDERS[name](server)
  const send = async (length: number) => (await ask('POST /length', 'a'.repeat(length))).status
  // The limit itself still passes and one byte more doesn't. Each letter is one byte, so length
  // and size agree.
  expect([await send(longest), await send(longest + 1)]).toEqual([200, 400])

  const waiting = Array.from({ length: 20 }, () => ask('GET /slow'))
  await vi.waitFor(() => expect(atWork).toBe(atOnce))
  // A whole request goes there and back while the slow ones are held, which gives a surplus one
  // time to begin before the count is checked again.
  await ask('POST /length')
  expect(atWork).toBe(atOnce)
  end()
  await Promise.all(waiting)
})

test('a guest who joins anew under another name still waits for what they have sent before', async () => {
  const { promise: mayEnd, resolve: end } = withResolvers<void>()
  const begun: string[] = []
  const rows = resource({
    'GET /slow/:name': {
      access: 'public',
      answer: ({ params }) => {
        begun.push(params.name)
        return mayEnd
      },
    },
    'GET /quick': { access: 'public', answer: () => 'done' },
  })
  const server = await startTestServer({ moreResources: [rows] })
  await startClass(server)
  const guest = await inClass(server.visitor(), 'Maya')
  // Two more than the eight that may be at work, so the line is full and has others waiting when
  // the guest changes names.
  const waiting = Array.from({ length: 10 }, () => guest('GET /slow/Maya'))
  await vi.waitFor(() => expect(begun).toHaveLength(8))
  await inClass(guest, 'Noor')
  waiting.push(guest('GET /slow/Noor'))
  // Another device under the same name is answered at once, so the name isn't what makes a guest
  // wait. By then Noor's request would have begun, too, if it had a line of its own.
  await (await inClass(server.visitor(), 'Maya'))('GET /quick')
  expect(begun).not.toContain('Noor')
  end()
  await Promise.all(waiting)
  expect(begun).toContain('Noor')
})

test("a script on one device of a student doesn't keep the student's other one waiting", async () => {
  const begun: string[] = []
  const ends: (() => void)[] = []
  const rows = resource({
    'GET /slow/:device': {
      access: 'student',
      answer: ({ params }) => {
        begun.push(params.device)
        return new Promise<void>((resolve) => ends.push(resolve))
      },
    },
  })
  const { signIn } = await startTestServer({ moreResources: [rows] })
  // Signing in twice gives one student two sessions, which take turns within the same line.
  const [laptop, phone] = [await signIn('student1'), await signIn('student1')]
  const all = Array.from({ length: 60 }, () => laptop('GET /slow/laptop'))
  await vi.waitFor(() => expect(begun).toHaveLength(8))
  all.push(phone('GET /slow/phone'))
  for (let ended = 1; ended <= all.length; ended++) {
    await vi.waitFor(() => expect(ends).not.toHaveLength(0))
    ends.shift()!()
    // Gives the request that takes the freed place time to begin before the next one ends.
    await laptop('POST /login/user')
  }
  await Promise.all(all)
  // In order of arrival the phone would come last, at index 60, behind all of the laptop's. Taking
  // turns brings it forward soon after the first eight.
  expect(begun.indexOf('phone')).toBeLessThan(30)
})
