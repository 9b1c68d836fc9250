import type { Body, BusCall, Participant } from '../../bus/channels.ts'
import { areHeavy, unpackAside } from '../../codec/aside.ts'
import { unpackRecord } from '../../codec/unpackText.ts'

/** Characters of all messages that wait. Who sends more loses the connection, and then sends again what wasn't confirmed. */
const MOST_WAITING = 64_000_000

const lines = new WeakMap<Participant, Promise<void>>()
let waiting = 0

/** Hands a message's data on; nothing when they can't be read. What its page says while a long one is unpacked comes later. */
export function unpackInOrder(call: BusCall, { data, uncompressed }: Body, take: (data: Body) => void): unknown {
  const isPacked = Array.isArray(data) && !uncompressed
  const before = lines.get(call.who)
  if (!before && !(isPacked && areHeavy(data))) return take(isPacked ? tryToUnpack(data) : data)

  const size = JSON.stringify(data)?.length ?? 0
  if (waiting + size > MOST_WAITING) return call.bus.cut((who) => who === call.who)
  waiting += size
  const takeInTurn = async () => {
    // It has told its own faults.
    await before?.catch(() => {})
    const read = isPacked && !call.isCut() ? await unpackAside(data).catch(() => undefined) : data
    if (!call.isCut()) take(read)
  }
  const turn = takeInTurn().finally(() => {
    waiting -= size
    if (lines.get(call.who) === turn) lines.delete(call.who)
  })
  lines.set(call.who, turn)
  return turn
}

function tryToUnpack(pieces: string[]): unknown {
  try {
    return unpackRecord(pieces)
  } catch {
    return undefined
  }
}
