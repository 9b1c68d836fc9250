import { AsyncLocalStorage } from 'node:async_hooks'
import type { User } from '../auth/users.ts'

/** Whose request or message is being worked on. Other threads then serve people in turns, however much each has sent. */
export const workingFor = new AsyncLocalStorage<Person>()

export interface Person {
  /** Strangers have none. */
  name: string | undefined
  isStaff: boolean
  /** The learner whose file it is about, or nobody when a teacher has sent it. Else it is about the person's own. */
  sender?: string | null
  /** All who wait for the same, until they leave. */
  alsoFor?: ReadonlySet<Person>
  /** Calls this once their request has been answered, or they have closed its page. */
  onEnd?: (hear: () => void) => void
}

/**
 * Notes for the school itself what takes hardly any room, whoever asks: where the rest of the disk is kept for the staff,
 * others still read, and nobody loses their place in a class.
 */
export function asSchool<Result>(note: () => Result): Result {
  return workingFor.run({ name: undefined, isStaff: true }, note)
}

/** Does something for a stranger who has just proved to be this user. */
export function workAs<Result>({ id, type }: Pick<User, 'id' | 'type'>, work: () => Result): Result {
  return workingFor.run({ name: id, isStaff: type === 'STAFF' }, work)
}
