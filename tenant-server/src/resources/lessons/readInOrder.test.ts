/*
 * Sends a flood from one participant and a single long message from another through the same
 * reader, and checks that only the first is cut off.
 */
import { expect, test } from 'vitest'
import type { BusCall, Participant } from '../../bus/channels.ts'
import { readInOrder } from './readInOrder.ts'

test('whoever floods the school with long messages loses the connection, and not who comes next', async () => {
  const people = ['flooding', 'honest'].map((id) => ({ user: { id } }) as Participant)
  let cut: Participant[] = []
  const bus = {
    cut: (isMeant: (who: Participant) => boolean) => {
      cut = people.filter(isMeant)
    },
  }
  // Looks at `cut` anew on each call, so turns still waiting after the cut hand nothing on.
  const [flooding, honest] = people.map((who) => ({ who, bus, isCut: () => cut.includes(who) }) as unknown as BusCall)
  const taken: unknown[] = []
  const send = (call: BusCall, data: unknown, uncompressed = false) =>
    readInOrder(call, { data, uncompressed }, (read) => taken.push(read))

  const flood = Array.from({ length: 15 }, () => send(flooding!, ['A'.repeat(4_200_000)]))
  // Its 1.5 million characters exceed the 30,000 cleaned at once, so it takes the slow way too.
  const long = { notes: `<p>${'Rain '.repeat(300_000)}</p>` }
  await Promise.all([...flood, send(honest!, long, true)])
  expect(cut).toEqual([people[0]])
  expect(taken).toEqual([long])
}, 90_000)
