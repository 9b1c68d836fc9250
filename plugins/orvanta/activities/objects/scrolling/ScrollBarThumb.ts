/*
 * Turns drags on a sprite into movement along one axis and tells its owner through callbacks. The
 * thumb sets its own position first and then calls dragUpdateCallback, so the owner can read that
 * position and correct it. It knows nothing of the track's length or of the content.
 */
import { lang } from '#foundation/locale/lang.ts'
import type { Point } from '../../kit/DisplayObject.ts'
import { GAME_COMPONENTS, type ScrollMode } from '../GAME_COMPONENTS.ts'
import { GameObject, type GameObjectConfig } from '../GameObject.ts'
import { requireConfig } from '../requireConfig.ts'
import { SpriteObject } from '../SpriteObject.ts'
import { getScrollAxis } from './ScrollAxis.ts'

export interface ThumbConfig extends GameObjectConfig {
  scrollMode: ScrollMode
  dragStartCallback?(): void
  dragUpdateCallback?(): void
  dragStopCallback?(): void
}

/** It follows the pointer along its axis; its bar holds it within the track. */
export class ScrollBarThumb extends GameObject<ThumbConfig> {
  declare private scrollBarThumb: SpriteObject

  protected override _initializeConfig(config: ThumbConfig): void {
    super._initializeConfig(config)
    requireConfig(config, 'scrollMode')
  }

  protected override _create(): void {
    super._create()
    const { activityGame, scrollMode, dragStartCallback, dragUpdateCallback, dragStopCallback } = this.config
    const { SIZE, HIT_AREA } = GAME_COMPONENTS.SCROLL_BAR_THUMB
    const { WIDTH: width, HEIGHT: height } = SIZE[scrollMode]
    this.scrollBarThumb = this.place(new SpriteObject({ activityGame, spriteId: 'SCROLL_BAR_THUMB', width, height }))
    const root = this.getRootSprite()
    const { along, pair } = getScrollAxis(scrollMode)
    // Where along the thumb it was grabbed, so that it doesn't jump to centre itself under the
    // pointer.
    let grip = 0
    const onPress = (pointer: Point) => {
      grip = along(root.toLocal(pointer))
      dragStartCallback?.()
    }
    const onDrag = (pointer: Point) => {
      // With the thumb at 30, grabbed at 4 and the pointer now at 10 within it, it moves to 30 +
      // 10 - 4 = 36. The 0 keeps it on the axis.
      this.setXY(...pair(along(root) + along(root.toLocal(pointer)) - grip, 0))
      dragUpdateCallback?.()
    }
    // The box that takes presses is sized apart from the drawn sprite. getWidth and getHeight
    // report the sprite, so the travel doesn't depend on the hit area.
    root.setBox(
      this.stage.grow(width * HIT_AREA[scrollMode].WIDTH),
      this.stage.grow(height * HIT_AREA[scrollMode].HEIGHT),
    )
    root.makeButton(
      { onPress, onDrag, onRelease: dragStopCallback, onCancel: dragStopCallback },
      lang.activity.player.scrollBar,
    )
  }

  enabled(isEnabled: boolean): void {
    this.getRootSprite().inputEnabled = isEnabled
  }

  isEnabled(): boolean {
    return this.getRootSprite().inputEnabled
  }

  override getWidth(): number {
    return this.scrollBarThumb.getWidth()
  }

  override getHeight(): number {
    return this.scrollBarThumb.getHeight()
  }
}
