import { setImmediate } from 'node:timers/promises'
import { nextTurn } from './nextTurn.ts'
import { workingFor } from './workingFor.ts'

/** Milliseconds of the server's one thread for all learners together, before everybody else has had a turn. */
const SLICE = 10
/** They get as much as the others have just taken, so that a class that answers doesn't wait for a teacher who saves and saves. */
const LONGEST_SLICE = 100

/** Among strangers are teachers who sign in, so no class comes before them. */
type Kind = 'learner' | 'stranger'

const waiting: Record<Kind, (() => void)[]> = { learner: [], stranger: [] }
let next: Kind = 'stranger'
let used = 0
let isPassing = false

/** Does the work of somebody who isn't staff, if their turn isn't over and nobody waits for it. */
export function tryInTurn(kind: Kind, work: () => void): boolean {
  if (used >= SLICE || waiting[kind].length > 0) return false
  const began = performance.now()
  try {
    work()
  } finally {
    used += performance.now() - began
    if (!isPassing) void takeTurns()
  }
  return true
}

/** What comes next, up to its next wait, is done in the turn of all who aren't staff: one piece after the other. */
export function learnersTurn(kind: Kind): Promise<void> {
  return new Promise((begin) => {
    waiting[kind].push(begin)
    if (!isPassing) void takeTurns()
  })
}

/** The same for whoever is being served. Staff go on. */
export async function ownTurn(): Promise<void> {
  const { isStaff = true, name } = workingFor.getStore() ?? {}
  if (!isStaff) await learnersTurn(name === undefined ? 'stranger' : 'learner')
}

/** Answers whatever requests have come in meanwhile. */
export async function passOnce(): Promise<void> {
  await setImmediate()
  // The first comes before anything new is read, if what has called was itself woken by something read.
  await nextTurn()
}

async function takeTurns(): Promise<void> {
  isPassing = true
  while (used > 0 || hasWaiting()) {
    const ended = performance.now()
    await passOnce()
    const slice = Math.min(Math.max(SLICE, performance.now() - ended), LONGEST_SLICE)
    used = 0
    while (used < slice && hasWaiting()) {
      const began = performance.now()
      takeNext()?.()
      // Whoever has begun does all that needs no waiting before the next tick.
      await new Promise<void>((done) => process.nextTick(done))
      used += performance.now() - began
    }
  }
  isPassing = false
}

/** Of learners and strangers in turn. */
function takeNext(): (() => void) | undefined {
  const [first, second] =
    next === 'stranger' ? [waiting.stranger, waiting.learner] : [waiting.learner, waiting.stranger]
  next = next === 'stranger' ? 'learner' : 'stranger'
  return first.shift() ?? second.shift()
}

function hasWaiting(): boolean {
  return waiting.learner.length + waiting.stranger.length > 0
}
