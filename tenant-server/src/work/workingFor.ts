import { AsyncLocalStorage } from 'node:async_hooks'

/** Whose request or message is being worked on. Other threads then serve people in turns, however much each has sent. */
export const workingFor = new AsyncLocalStorage<Person>()

export interface Person {
  /** Strangers have none. */
  name: string | undefined
  isStaff: boolean
}
