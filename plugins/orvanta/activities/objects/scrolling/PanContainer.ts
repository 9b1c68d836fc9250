/*
 * Puts a large sprite behind a clipping mask and moves it by drags or to reveal something inside
 * it. A subclass makes both sprites and calls initializePan once, which builds the mask;
 * disablePan needs that mask to exist. Drags and reveals both end in panBy, the one place where
 * the limits are applied.
 */
import { DisplayObject, type Point } from '../../kit/DisplayObject.ts'
import { GAME_COMPONENTS } from '../GAME_COMPONENTS.ts'
import { GameObject, type GameObjectConfig } from '../GameObject.ts'
import type { SpriteConfig } from '../SpriteObject.ts'

export interface PanContainerConfig extends GameObjectConfig, Pick<SpriteConfig, 'spriteId'> {
  innerPadding?: number
}

export interface PanConfig {
  /** The window. It stands at the container's centre. */
  controlSprite: DisplayObject
  /** Carries the content. */
  panSprite: DisplayObject
}

export interface PanLimits {
  maxLeftX: number
  maxRightX: number
  /** The largest y, at which the content's top is seen. */
  maxTopY: number
  maxBottomY: number
}

/** Something large that is dragged around behind a window, also by a drag that starts on one of its buttons. */
export class PanContainer<Config extends PanContainerConfig = PanContainerConfig> extends GameObject<Config> {
  declare config: Config & { innerPadding: number }
  declare private panSprite: DisplayObject
  declare private panMask: DisplayObject
  /**
   * Unset means that panning is unbounded. New limits don't move the content by themselves; they
   * take effect at the next pan.
   */
  declare private panLimits?: PanLimits

  protected override _initializeConfig(config: Config): void {
    super._initializeConfig(config)
    config.innerPadding ??= GAME_COMPONENTS.SCROLL_CONTAINER.INNER_PADDING
    config.spriteId ??= 'CONTENT_BACKGROUND'
  }

  /** Called once, when a subclass has made both sprites. */
  initializePan({ controlSprite, panSprite }: PanConfig): void {
    const mask = this.getRootSprite().addChild(new DisplayObject(this.stage))
    mask.setBox(controlSprite.width, controlSprite.height)
    mask.clips = true
    mask.onReveal = (inner) => this.panTo(inner)
    this.panMask = mask
    this.panSprite = mask.addChild(panSprite)
    let previous: Point
    mask.listen({
      onPress: (pointer) => {
        previous = pointer
      },
      onDrag: (pointer) => {
        // Drags arrive as positions, so the step is the difference from the last one, which has to
        // be renewed after each move.
        this.panBy(pointer.x - previous.x, pointer.y - previous.y)
        previous = pointer
      },
    })
  }

  setPanLimits(limits: PanLimits): void {
    this.panLimits = limits
  }

  disablePan(): void {
    this.panMask.inputEnabled = false
  }

  private panBy(right: number, down: number): void {
    const {
      maxLeftX = -Infinity,
      maxRightX = Infinity,
      maxTopY = Infinity,
      maxBottomY = -Infinity,
    } = this.panLimits ?? {}
    // The outer bound is applied last, so maxRightX and maxBottomY win if the limits should ever
    // cross.
    const { x, y } = this.panSprite
    this.panSprite.setXY(
      Math.min(Math.max(x + right, maxLeftX), maxRightX),
      Math.max(Math.min(y + down, maxTopY), maxBottomY),
    )
  }

  private panTo(inner: DisplayObject): void {
    const { panMask } = this
    // With panning disabled, a reveal mustn't move the content either.
    if (!panMask.inputEnabled) return
    const { x, y } = panMask.toLocal(inner.toWorld())
    // Zero while the inner object lies within the mask less its padding. With a mask of 400, an
    // object of 100 and a padding of 10, the centre may be 140 off; at 200 the overhang is 60, and
    // the content moves back by 60.
    const overhang = (centre: number, spare: number) =>
      Math.sign(centre) * Math.max(0, Math.abs(centre) - Math.max(0, spare / 2 - this.config.innerPadding))
    this.panBy(-overhang(x, panMask.boxWidth - inner.width), -overhang(y, panMask.boxHeight - inner.height))
  }
}
