import { makeAutoObservable } from 'mobx'
import { hasError } from '#foundation/utils/hasError.ts'
import { isConnectionFailure } from '#presenter/session/sessionFailures.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { ERRORS } from './ERRORS.ts'

const RETRY_PAUSE = 2000
/** From then on the student reads that nothing has arrived yet. */
const SLOW = 5000
/** An answer goes on trying for this long after its player has gone; then it waits for the next one. */
const AFTERLIFE = 5 * 60_000

export const GIVEN_UP = 'given up'

/** A student's line to the school: it repeats a request until the school has answered it. Each has to fail in time. */
export class Line {
  /** The school can't be reached. */
  isTrying = false
  /** The school holds requests back until the teacher resumes. */
  isHeld = false
  private closedAt: number | undefined = undefined
  private readonly sleepers: (() => void)[] = []

  constructor() {
    makeAutoObservable<Line, 'sleepers'>(this, { sleepers: false })
  }

  get isClosed(): boolean {
    return this.closedAt !== undefined
  }

  /** Rejects with a refusal, or with `GIVEN_UP` once the player has gone. */
  async ask<Result>(request: () => Promise<Result>, { outlivesPlayer = false } = {}): Promise<Result> {
    for (;;) {
      const left = this.closedAt === undefined ? 1 : outlivesPlayer ? this.closedAt + AFTERLIFE - Date.now() : 0
      if (left <= 0) throw GIVEN_UP
      try {
        const result = await this.watch(request())
        this.note(false, false)
        return result
      } catch (reason) {
        const isLost = isConnectionFailure(reason) || reason === 'GATEWAY_TIMEOUT' || reason instanceof SyntaxError
        // What was answered in a test is kept until the school has room again.
        this.note(isLost || hasError(reason, MESSAGE_KEYS.noRoom), hasError(reason, ERRORS.LEARNER.TRACKER.PAUSED))
        if (!this.isTrying && !this.isHeld) throw reason
      }
      await new Promise<void>((resolve) => {
        this.sleepers.push(resolve)
        setTimeout(() => this.wake(), RETRY_PAUSE)
      })
    }
  }

  /** What waits for its next try goes now. */
  wake(): void {
    for (const resolve of this.sleepers.splice(0)) resolve()
  }

  close(): void {
    this.closedAt = Date.now()
  }

  private async watch<Result>(request: Promise<Result>): Promise<Result> {
    const slow = setTimeout(() => this.note(true, this.isHeld), SLOW)
    return request.finally(() => clearTimeout(slow))
  }

  private note(isTrying: boolean, isHeld: boolean): void {
    this.isTrying = isTrying
    this.isHeld = isHeld
  }
}
