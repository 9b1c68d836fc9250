import type { BusCall } from '../../bus/channels.ts'
import { workingFor } from '../../work/workingFor.ts'

/**
 * Characters that a session's presenters take of learners in a minute. Their pages unpack one message after the other, and the
 * answers to a poll wait behind them. Those of a whole class that draws are a tenth.
 */
const MOST_TAKEN = 100_000_000
/** The part of what is left to the class that one learner may take, so that a script leaves the others theirs. */
const MOST_OF_ONE = 1 / 10
/** Everybody's, also once a script has used up all the rest under a hundred names: some questions and their answers. */
const LEAST_OF_ONE = 100_000
/** Characters that take as long to unpack as any message. */
const SHORTEST = 10_000

interface Minute {
  number: number
  /** Of each session, what its learners have taken: all, and each. */
  taken: Map<string, { all: number; own: Map<string | undefined, number> }>
}

const minutes = new WeakMap<BusCall['bus'], Minute>()

/** Whether presenters still have time for so many characters of a learner, who may have come under any number of names. */
export function takePresentersTime(call: Pick<BusCall<'session'>, 'bus' | 'now' | 'params'>, length: number): boolean {
  const { bus, now, params } = call
  const number = Math.floor(now / 60_000)
  const known = minutes.get(bus)
  const minute: Minute = known?.number === number ? known : { number, taken: new Map() }
  minutes.set(bus, minute)
  const session = minute.taken.get(params.session) ?? { all: 0, own: new Map() }
  minute.taken.set(params.session, session)
  const learner = workingFor.getStore()?.name
  const cost = Math.max(length, SHORTEST)
  const own = (session.own.get(learner) ?? 0) + cost
  if (own > Math.max((MOST_TAKEN - session.all) * MOST_OF_ONE, LEAST_OF_ONE)) return false
  session.own.set(learner, own)
  session.all += cost
  return true
}
