import { timeAtWork } from './timeAtWork.ts'
import { workingFor } from './workingFor.ts'

/** Milliseconds of the server's one thread. What pages send takes a tenth of it, and some half on a slow computer. */
const USUAL = 500
const LONGEST_REST = 10 * 60_000
const MEMORY = 60 * 60_000

interface Rest {
  /** What the last hour's long steps have taken beyond the usual. */
  excess: number
  until: number
}

/** By the name of who is working: the same over all of a learner's connections. */
const rests = new Map<string, Rest>()

/**
 * Does at once what somebody has sent. A learner who holds up everybody else for long with it rests for the square of the
 * seconds: little after a single long step, and minutes once they come again and again.
 */
export function takeStep<Result>(work: () => Result): Result {
  const { name, isStaff } = workingFor.getStore() ?? {}
  // A class waits for its teacher.
  if (!name || isStaff) return work()
  const began = performance.now()
  const before = timeAtWork()
  try {
    return work()
  } finally {
    const taken = performance.now() - began
    if (taken > USUAL) {
      // For a disk that stands still or a busy computer nobody is to blame.
      const excess = Math.min(taken, timeAtWork() - before) - USUAL
      if (excess > 0) beginRest(name, excess)
    }
  }
}

/** Milliseconds for which somebody still rests. */
export function restOf(person: unknown): number {
  const rest = typeof person === 'string' ? rests.get(person) : undefined
  return Math.max(0, (rest?.until ?? 0) - performance.now())
}

function beginRest(person: string, more: number): void {
  const rest = rests.get(person) ?? { excess: 0, until: 0 }
  rest.excess += more
  rest.until = performance.now() + Math.min(rest.excess ** 2 / 1000, LONGEST_REST)
  rests.set(person, rest)
  const forget = () => {
    rest.excess -= more
    if (rest.excess < 1) rests.delete(person)
  }
  setTimeout(forget, MEMORY).unref()
}
