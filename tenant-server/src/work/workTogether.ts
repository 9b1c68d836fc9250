import { type Person, workingFor } from './workingFor.ts'

export interface CommonWork<Result> {
  result: Result
  /** Whoever is being served waits for it as well, until they leave by the function that this gives. */
  join: () => () => void
  /** Nobody needs it any more. */
  leaveAll: () => void
}

/** What everybody has left before its turn came. Whoever wants it after all has it begun anew. */
export class Left extends Error {}

/**
 * Begins what others may come to wait for. Its turn comes with that of the first learner of them all, as whoever has begun it may
 * have begun much else before.
 */
export function workTogether<Result>(work: () => Result): CommonWork<Result> {
  const person = workingFor.getStore()
  // The school itself never leaves.
  if (!person) return { result: work(), join: () => () => {}, leaveAll: () => {} }
  // Each may itself work for others.
  const alsoFor = new Set<Person>([person])
  const join = () => {
    const other = workingFor.getStore() ?? { name: undefined, isStaff: true }
    alsoFor.add(other)
    return () => void alsoFor.delete(other)
  }
  return { result: workingFor.run({ ...person, alsoFor }, work), join, leaveAll: () => alsoFor.clear() }
}

/** Ask it when long work begins, perhaps once more: fails if nobody waits for that any more. */
export function requireWaiting(): void {
  const person = workingFor.getStore()
  if (person && !isWaiting(person)) throw new Left('Nobody waits for it any more')
}

/** Does what everybody will need, even if all leave who wait for it now. */
export function finish<Result>(work: () => Result): Result {
  const person = workingFor.getStore()
  return person ? workingFor.run({ ...person, alsoFor: undefined }, work) : work()
}

export function isWaiting({ alsoFor }: Partial<Person>): boolean {
  return !alsoFor || Array.from(alsoFor).some(isWaiting)
}
