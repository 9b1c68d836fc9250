import { Group } from '@tweenjs/tween.js'
import type { KitTween } from './KitTween.ts'
import type { Clock } from './Surroundings.ts'

/** A game's tweens, timers and steps. It asks for frames only while something moves. */
export class FrameLoop {
  readonly tweenGroup = new Group()
  readonly runningTweens = new Set<KitTween>()
  private readonly timers = new Set<() => void>()
  private readonly clock: Clock
  private readonly onFrame: (elapsed: number) => void
  private readonly isBusy: () => boolean
  private cancelFrame?: () => void

  /** `onFrame` is told the milliseconds since the frame before. */
  constructor(clock: Clock, onFrame: (elapsed: number) => void, isBusy: () => boolean) {
    this.clock = clock
    this.onFrame = onFrame
    this.isBusy = isBusy
  }

  /** Has the next frame drawn. */
  wake(): void {
    const askedAt = this.clock.now()
    this.cancelFrame ??= this.clock.onNextFrame(() => {
      this.cancelFrame = undefined
      const now = this.clock.now()
      this.tweenGroup.update(now)
      this.onFrame(now - askedAt)
      if (this.runningTweens.size > 0 || this.isBusy()) this.wake()
    })
  }

  /** Calls back once. The answer calls it off. */
  addTimerEvent(delay: number, callback: () => void): () => void {
    const cancel = this.clock.after(delay, () => {
      this.timers.delete(cancel)
      callback()
      this.wake()
    })
    this.timers.add(cancel)
    return cancel
  }

  /** Nothing that was begun goes on. */
  halt(): void {
    for (const tween of this.runningTweens) tween.stop()
    for (const cancel of this.timers) cancel()
    this.timers.clear()
    this.cancelFrame?.()
    this.cancelFrame = undefined
  }
}
