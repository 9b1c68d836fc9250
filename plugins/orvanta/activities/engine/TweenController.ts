/*
 * Describes the movements of a game as courses, from one set of values to another, which
 * `makeTween` wraps in a `KitTween` with duration, delay, easing and end hook. A course is passed
 * as a function, so a sprite's place and size are read when the tween asks for them and not when
 * the method is called. Movements that return to their start use the same path with an easing that
 * swings back to 0.
 */
import { Easing } from '@tweenjs/tween.js'
import type { DisplayObject } from '../kit/DisplayObject.ts'
import { KitTween, type Tweened, type TweenPlan } from '../kit/KitTween.ts'
import { GAME_COMPONENTS } from '../objects/GAME_COMPONENTS.ts'

const { DEFAULT_DURATION, FLIP_DURATION, TWEEN_METHOD } = GAME_COMPONENTS.TWEEN_CONTROLLER

interface Timing {
  rootSprite: DisplayObject
  duration?: number
  delay?: number
  autoStart?: boolean
}

interface Move extends Timing {
  targetX: number
  targetY: number
  /** With `FROM` it goes from the target to where it stands. */
  tweenMethod?: keyof typeof TWEEN_METHOD
}

interface Growth extends Timing {
  targetWidth: number
  targetHeight: number
}

interface PopUp extends Growth {
  startWidth: number
  startHeight: number
  onPopUpComplete?(): void
}

interface Shake extends Timing {
  /** Of one swing to and fro. */
  duration: number
  startX?: number
  startY?: number
  shakeX: number
  shakeY: number
  playCount: number
  onShakeComplete?(): void
}

interface Flip {
  rootSprite: DisplayObject
  /** While it stands on its edge. */
  onCompletePart1(): void
  onCompletePart2?(): void
}

/** The movements of a game. Each waits for its `start`, unless it is told `autoStart`. */
export class TweenController {
  tweenBasicMove(move: Move): KitTween {
    return makeTween(move, () => courseOf(move))
  }

  tweenBounce(move: Move): KitTween {
    return makeTween(move, () => courseOf(move), Easing.Bounce.Out)
  }

  tweenGrowShrink(growth: Growth): KitTween {
    return makeTween(growth, () => ({ to: scaleFor(growth.rootSprite, growth.targetWidth, growth.targetHeight) }))
  }

  tweenMoveGrow(move: Move & Growth): KitTween {
    const { rootSprite, targetX: x, targetY: y, targetWidth, targetHeight } = move
    // Place and scale share one tween, so they arrive together.
    return makeTween(move, () => ({ to: { x, y, ...scaleFor(rootSprite, targetWidth, targetHeight) } }))
  }

  /** Swells to the target size and sinks back. */
  tweenPopUp(popUp: PopUp): KitTween {
    const { rootSprite, startWidth, startHeight, targetWidth, targetHeight } = popUp
    const getCourse = () => ({
      from: scaleFor(rootSprite, startWidth, startHeight),
      to: scaleFor(rootSprite, targetWidth, targetHeight),
    })
    // Half a sine wave: the easing is 0 at the start, 1 halfway and 0 at the end. From a width of
    // 100 to a target of 120, it is 120 wide at half time and ends at 100.
    return makeTween(popUp, getCourse, swings(0.5), popUp.onPopUpComplete)
  }

  tweenShake(shake: Shake): KitTween {
    const { rootSprite, duration, shakeX, shakeY, playCount } = shake
    const getCourse = () => {
      // Without a given start, the place where the sprite stands at that moment counts as its
      // rest. A caller that may shake a sprite again in mid-swing passes `startX` or `startY` to
      // keep it from drifting.
      const { startX: x = rootSprite.x, startY: y = rootSprite.y } = shake
      return { from: { x, y }, to: { x: x + shakeX, y: y + shakeY } }
    }
    // The duration is that of one swing: 50 with a `playCount` of 2 makes a tween of 100 ms with
    // two full sine waves. The wave also goes below 0, so a `shakeX` of 10 moves the sprite up to
    // 10 to either side.
    return makeTween({ ...shake, duration: duration * playCount }, getCourse, swings(playCount), shake.onShakeComplete)
  }

  /** Shakes its head at a wrong answer, at once. `startX` is where it rests. */
  playRefusal(rootSprite: DisplayObject, startX: number, onShakeComplete?: () => void): void {
    const swing = { duration: 50, shakeX: 10, shakeY: 0, playCount: 2 }
    this.tweenShake({ rootSprite, startX, ...swing, onShakeComplete, autoStart: true })
  }

  /** Turns it over, at once. */
  playFlipTween({ rootSprite, onCompletePart1, onCompletePart2 }: Flip): void {
    // Each half takes half the time, so the whole turn lasts `FLIP_DURATION`.
    const half = { rootSprite, duration: FLIP_DURATION / 2, autoStart: true }
    // Without motion it would only be gone for a moment.
    const edge = rootSprite.stage.surroundings.prefersReducedMotion() ? rootSprite.scaleY : 0
    // Runs between the halves, when the sprite has no width and its face can be changed unseen. It
    // opens again to `scaleY`, which presumes that both scales are equal at rest.
    const turnBack = () => {
      onCompletePart1()
      makeTween(half, () => ({ to: { scaleX: rootSprite.scaleY } }), Easing.Sinusoidal.Out, onCompletePart2)
    }
    makeTween(half, () => ({ to: { scaleX: edge } }), Easing.Sinusoidal.In, turnBack)
  }
}

function makeTween(
  timing: Timing,
  getCourse: TweenPlan['getCourse'],
  easing?: TweenPlan['easing'],
  onComplete?: () => void,
) {
  const { rootSprite, duration = DEFAULT_DURATION, delay, autoStart } = timing
  const tween = new KitTween(rootSprite, { getCourse, duration, delay, easing })
  if (onComplete) tween.onComplete.add(onComplete)
  // The end hook is added before this start.
  return autoStart ? tween.start() : tween
}

/**
 * With FROM the sprite's present place becomes the end. At y 0 with a `targetY` of -1000, it goes
 * from -1000 to 0.
 */
function courseOf({ rootSprite, targetX, targetY, tweenMethod }: Move): ReturnType<TweenPlan['getCourse']> {
  const target = { x: targetX, y: targetY }
  return tweenMethod === TWEEN_METHOD.FROM ? { from: target, to: { x: rootSprite.x, y: rootSprite.y } } : { to: target }
}

function scaleFor({ naturalWidth, naturalHeight }: DisplayObject, width: number, height: number): Tweened {
  // A sprite with a natural width of 200 and a target of 100 gets the scale 0.5. A natural size of
  // 0 counts as 1, which avoids a division by zero.
  return { scaleX: width / (naturalWidth || 1), scaleY: height / (naturalHeight || 1) }
}

/** Ends exactly where it began. */
const swings = (count: number) => (progress: number) => (progress < 1 ? Math.sin(progress * count * 2 * Math.PI) : 0)
