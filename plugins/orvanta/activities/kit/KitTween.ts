import { Easing, Tween } from '@tweenjs/tween.js'
import type { DisplayObject } from './DisplayObject.ts'
import { Signal } from './Signal.ts'

export type Tweened = Partial<Pick<DisplayObject, 'x' | 'y' | 'scaleX' | 'scaleY' | 'alpha'>>

export interface TweenPlan {
  /** Asked at each start. What `from` doesn't name begins as it is. */
  getCourse(): { from?: Tweened; to: Tweened }
  duration: number
  delay?: number
  easing?: (progress: number) => number
}

/** A movement that can be started any number of times. It ends an older one of the same property, which then never completes. */
export class KitTween {
  /** After the delay. */
  readonly onStart = new Signal()
  readonly onComplete = new Signal()
  private readonly onUpdate = new Signal()
  private readonly target: DisplayObject
  private readonly plan: TweenPlan
  private properties: (keyof Tweened)[] = []
  private tween?: Tween<Tweened>

  constructor(target: DisplayObject, plan: TweenPlan) {
    this.target = target
    this.plan = plan
  }

  get isRunning(): boolean {
    return this.tween !== undefined
  }

  onUpdateCallback(callback: () => void): this {
    this.onUpdate.add(callback)
    return this
  }

  start(): this {
    const { target } = this
    const { loop, surroundings } = target.stage
    const { getCourse, duration, delay = 0, easing = Easing.Cubic.Out } = this.plan
    const { from, to } = getCourse()
    this.properties = Object.keys(to) as (keyof Tweened)[]
    for (const other of loop.runningTweens) {
      if (other.target === target && other.properties.some((name) => name in to)) other.stop()
    }
    Object.assign(target, from)
    const values: Tweened = Object.fromEntries(this.properties.map((name) => [name, target[name]]))
    this.tween = new Tween(values, loop.tweenGroup)
      .to(to, duration)
      .delay(delay)
      // With reduced motion it is at its end at once, and still takes its time.
      .easing(surroundings.prefersReducedMotion() ? () => easing(1) : easing)
      .onStart(() => this.onStart.dispatch())
      .onUpdate(() => {
        Object.assign(target, values)
        this.onUpdate.dispatch()
      })
      .onComplete(() => {
        this.stop()
        this.onComplete.dispatch()
      })
      .start(surroundings.clock.now())
    loop.runningTweens.add(this)
    loop.wake()
    return this
  }

  stop(): void {
    const { loop } = this.target.stage
    if (this.tween) loop.tweenGroup.remove(this.tween.stop())
    loop.runningTweens.delete(this)
    this.tween = undefined
  }
}
