import { Observable } from '#foundation/events/Observable.ts'
import { Environment } from '#foundation/rest/Environment.ts'

export interface NetworkReport {
  /** How long the school's server took to answer, in milliseconds. */
  msec: number
  timeOut: boolean
  /** From 0, nothing comes through, to 1. */
  strength: number
  /** The part of the signal icon to show, as a CSS clip. */
  clipStyle: string
}

const INTERVAL_MS = 30_000
const TIMEOUT_MS = 5000
/** An answer that takes this long counts as no signal. */
const SLOW_MS = 1000
/** A page that is busy itself, as each is at first, learns late of a quick answer: the shortest of so many times counts. */
const TRIES = 4
const QUICK_MS = 500

const EVENTS = { CHANGE: 'change' } as const

/** Measures again and again how fast the school's server answers. */
export class NetworkCheck extends Observable {
  static readonly fn = { EVENTS }
  private timer: ReturnType<typeof setTimeout> | undefined
  private request: AbortController | undefined

  /** Measures now, or else after the first pause. */
  start(now = false): void {
    clearTimeout(this.timer)
    this.timer = setTimeout(() => this.check(), now ? 0 : INTERVAL_MS)
  }

  destroy(): void {
    clearTimeout(this.timer)
    this.request?.abort()
    this.observers.clear()
  }

  private async check(): Promise<void> {
    const request = new AbortController()
    this.request = request
    let shortest = Number.POSITIVE_INFINITY
    let isAnswered = true
    for (let tries = 0; isAnswered && shortest > QUICK_MS && tries < TRIES; tries++) {
      const signal = AbortSignal.any([request.signal, AbortSignal.timeout(TIMEOUT_MS)])
      const start = performance.now()
      isAnswered = await fetch(Environment.getMappedURL('/request/headers'), { cache: 'no-store', signal }).then(
        () => true,
        () => false,
      )
      if (request.signal.aborted) return
      shortest = Math.min(shortest, performance.now() - start)
    }
    this.trigger(EVENTS.CHANGE, reportOn(Math.round(shortest), isAnswered))
    this.start()
  }
}

function reportOn(msec: number, isAnswered: boolean): NetworkReport {
  const strength = isAnswered ? Math.max(0, 1 - msec / SLOW_MS) : 0
  return { msec, timeOut: !isAnswered, strength, clipStyle: 'auto' }
}
