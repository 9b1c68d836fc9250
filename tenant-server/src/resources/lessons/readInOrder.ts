import { isPacked } from '#foundation/collab/isPacked.ts'
import { LONGEST_OF_STUDENT } from '#lesson/model/messages/findRefusal.ts'
import type { Body, BusCall, Participant } from '../../bus/channels.ts'
import { areHeavy, unpackAside } from '../../codec/aside.ts'
import { unpackRecord } from '../../codec/unpackText.ts'
import { cleanAhead } from '../../richText/cleanAhead.ts'

/** Characters of rich text in a message that are cleaned at once. */
const MOST_TEXT = 30_000

const lines = new WeakMap<Participant, Promise<void>>()

/**
 * Hands a message's data on; nothing when they can't be read. Long ones are unpacked and their texts cleaned in another
 * thread, and what their page says meanwhile comes later.
 */
export function readInOrder(call: BusCall, body: Body, take: (data: Body) => void): unknown {
  const { data } = body
  // A few thousand packed characters may hold millions of records.
  const limit = call.who.user!.type === 'STUDENT' ? LONGEST_OF_STUDENT : undefined
  const before = lines.get(call.who)
  const ready = isPacked(body) ? !areHeavy(data) && { data: tryToUnpack(data, limit) } : { data }
  if (!before && ready && !hasMuchText(ready.data)) return take(ready.data)

  const takeInTurn = async () => {
    // It has told its own faults.
    await before?.catch(() => {})
    if (call.isCut()) return
    const read = ready ? ready.data : await unpackAside(data, limit).catch(() => undefined)
    // What can't be cleaned there is refused here, if it is rich text at all.
    const withCleaned = await cleanAhead(textsIn(read)).catch(() => (work: () => void) => work())
    if (!call.isCut()) withCleaned(() => take(read))
  }
  const turn = takeInTurn().finally(() => {
    if (lines.get(call.who) === turn) lines.delete(call.who)
  })
  lines.set(call.who, turn)
  return turn
}

function tryToUnpack(pieces: string[], limit?: number): unknown {
  try {
    return unpackRecord(pieces, limit)
  } catch {
    return undefined
  }
}

function hasMuchText(data: unknown): boolean {
  return textsIn(data).reduce((sum, { length }) => sum + length, 0) > MOST_TEXT
}

/** All texts with tags or signs in them, at any depth. */
function textsIn(value: unknown, found: string[] = []): string[] {
  if (typeof value === 'string' && /[<>&]/.test(value)) found.push(value)
  if (typeof value === 'object' && value !== null) for (const inner of Object.values(value)) textsIn(inner, found)
  return found
}
