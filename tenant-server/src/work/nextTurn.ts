import { setImmediate } from 'node:timers/promises'

/** New connections that are let in between two pieces of work: more than come meanwhile, also where a piece is long. */
const AT_ONCE = 16

let connections = 0
let welcome: Promise<void> | undefined

export function noteConnection(): void {
  connections += 1
}

/**
 * Lets the program's loop turn, in which it reads what has come in. In each turn Node.js lets in a single new connection, and a
 * class that comes in opens hundreds: while they come, work waits for some more turns.
 */
export async function nextTurn(): Promise<void> {
  const before = connections
  await setImmediate()
  if (connections === before) return
  // Everybody waits together, as one piece of work in each turn would make all of them long.
  welcome ??= letConnect()
  await welcome
}

async function letConnect(): Promise<void> {
  const first = connections
  let before: number
  do {
    before = connections
    await setImmediate()
  } while (connections > before && connections < first + AT_ONCE)
  welcome = undefined
}
