import { type Person, workingFor } from './workingFor.ts'

export interface CommonWork<Result> {
  result: Result
  /** Whoever is being served waits for it as well. */
  join: () => void
}

/**
 * Begins what other learners may come to wait for. Its turn comes with that of the first of them all, as whoever has begun it may
 * have begun much else before.
 */
export function workTogether<Result>(work: () => Result): CommonWork<Result> {
  const person = workingFor.getStore()
  // The staff have few things done at once, and what they look at of a learner's doesn't take their own turns.
  if (person?.isStaff !== false) return { result: work(), join: () => {} }
  // Each may itself work for others.
  const alsoFor: Person[] = [person]
  const join = () => {
    const other = workingFor.getStore()
    // A browser asks again and again.
    if (other && (other.alsoFor || !alsoFor.some(({ name }) => name === other.name))) alsoFor.push(other)
  }
  return { result: workingFor.run({ ...person, alsoFor }, work), join }
}
