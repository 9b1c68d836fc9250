import type { BusCall } from '../../bus/channels.ts'

/**
 * Characters that a session's presenters take of learners in a minute. Their pages unpack one message after the other, and the
 * answers to a poll wait behind them. Those of a whole class that draws are a tenth.
 */
const MOST_TAKEN = 100_000_000
/** Characters that take as long to unpack as any message. */
const SHORTEST = 10_000

interface Minute {
  number: number
  taken: Map<string, number>
}

const minutes = new WeakMap<BusCall['bus'], Minute>()

/** Whether presenters still have time for so many characters of a learner, who may have come under any number of names. */
export function takePresentersTime(call: Pick<BusCall<'session'>, 'bus' | 'now' | 'params'>, length: number): boolean {
  const { bus, now, params } = call
  const number = Math.floor(now / 60_000)
  const known = minutes.get(bus)
  const { taken } = known?.number === number ? known : { taken: new Map<string, number>() }
  const sum = (taken.get(params.session) ?? 0) + Math.max(length, SHORTEST)
  if (sum > MOST_TAKEN) return false
  minutes.set(bus, { number, taken: taken.set(params.session, sum) })
  return true
}
