/*
 * Makes a button of two parts: a root that takes the input and a face on it that shrinks and
 * grows. A press plays a sound and shrinks the face; a release on the button grows it back and
 * sets a timer, at whose end _onClickEvent() runs. Keyboard and screen reader go through the same
 * two steps at once. A subclass supplies the action by overriding _onClickEvent().
 */
import type { Size } from '#foundation/utils/geometry.ts'
import type { DisplayObject } from '../kit/DisplayObject.ts'
import { GAME_COMPONENTS } from './GAME_COMPONENTS.ts'
import { GameObject, type GameObjectConfig } from './GameObject.ts'
import { requireConfig } from './requireConfig.ts'
import { type SpriteMaker, SpriteObject } from './SpriteObject.ts'
import type { TextObject } from './TextObject.ts'

export interface ButtonConfig extends GameObjectConfig, Partial<Size> {
  /** The face. The caller or the class must give one. */
  sprite?: SpriteMaker
  textObject?: TextObject
  /** What screen readers call a button without a text. */
  name?: string
}

const { PRESSED_SIZE, TWEEN_DURATION, TEXT_PADDING } = GAME_COMPONENTS.BUTTON

/** It acts when it has grown back after the release. */
export class ButtonObject<Config extends ButtonConfig = ButtonConfig> extends GameObject<Config> {
  /**
   * With `declare` no field is defined here, so a value set while the base constructor runs isn't
   * reset after it.
   */
  declare protected face: SpriteObject

  protected override _initializeConfig(config: Config): void {
    super._initializeConfig(config)
    requireConfig<ButtonConfig>(config, 'sprite')
  }

  protected override _create(): void {
    super._create()
    const { activityGame, sprite, width, height, textObject, name } = this.config
    this.face = this.place(new SpriteObject({ activityGame, sprite, width, height }))
    const root = this.getRootSprite()
    // The root takes over the face's size but is not scaled with it, so the area that can be hit
    // stays the same while the face shrinks.
    root.setBox(this.face.getWidth(), this.face.getHeight())
    root.makeButton(
      {
        onPress: () => this._buttonPressed(),
        // A release beside the button counts as a change of mind: the face grows back and nothing
        // else happens.
        onRelease: (pointer) => (root.covers(pointer) ? this._buttonReleased() : this.tweenFace(1)),
        onCancel: () => this.tweenFace(1),
        onActivate: () => {
          this._buttonPressed()
          // Press and release fall together here, so the face jumps to its pressed size; otherwise
          // the tween back would have no way to go and nothing would be seen.
          this.face.getRootSprite().setScale(PRESSED_SIZE)
          this._buttonReleased()
        },
      },
      name,
    )
    if (textObject) this.face.place(textObject)
    this.fitText()
  }

  enabled(isEnabled: boolean): void {
    this.getRootSprite().inputEnabled = isEnabled
  }

  addChild(child: DisplayObject): void {
    this.face.addChild(child)
  }

  getTextObject(): TextObject | undefined {
    return this.config.textObject
  }

  setText(text: string): void {
    this.config.textObject?.setText(text)
    // A new text may be longer than the one that was fitted before.
    this.fitText()
  }

  protected _buttonPressed(): void {
    this.game.getSoundController().playMouseClick()
    this.tweenFace(PRESSED_SIZE)
  }

  protected _buttonReleased(): void {
    this.tweenFace(1)
    // Not at the tween's end, which a quick second press would take away.
    this.game.getTimer().addTimerEvent(TWEEN_DURATION, () => {
      const root = this.getRootSprite()
      // The button may have been disabled or put out of reach while the timer ran; the click is
      // then dropped.
      if (root.inputEnabled && root.isReachable) this._onClickEvent()
    })
  }

  protected _onClickEvent(): void {
    throw new Error('_onClickEvent() should be overriden in child button')
  }

  private fitText(): void {
    this.config.textObject?.fitInto(this.getWidth() - 2 * TEXT_PADDING, this.getHeight() - TEXT_PADDING)
  }

  /**
   * The share is of the face's full size: 1 brings it back from wherever an earlier tween has left
   * it.
   */
  private tweenFace(share: number): void {
    this.game.getTweenController().tweenGrowShrink({
      rootSprite: this.face.getRootSprite(),
      targetWidth: this.face.getWidth() * share,
      targetHeight: this.face.getHeight() * share,
      duration: TWEEN_DURATION,
      autoStart: true,
    })
  }
}
