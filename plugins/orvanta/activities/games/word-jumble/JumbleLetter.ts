/*
 * Moves one letter by pointer or by keyboard, and leaves the order of the word to the word's
 * container. During a drag the container is told of each update and may give the letter another
 * startingPosition, to which the letter glides on release. A keyboard lift lasts until drop, and
 * meanwhile the arrows change its index directly. Both ways note the index at the start, so that
 * cancelling can restore the order.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { Point } from '../../kit/DisplayObject.ts'
import type { KitTween } from '../../kit/KitTween.ts'
import { DraggableTile } from '../../objects/DraggableTile.ts'
import type { TileConfig } from '../../objects/GameTile.ts'
import type { JumbleWordContainer } from './JumbleWordContainer.ts'

export interface JumbleLetterConfig extends TileConfig {
  letter: string
  wordContainer: JumbleWordContainer
}

const RETURN_DURATION = 500

/** A letter that is dragged, or moved by the arrow keys, among the others of its word. */
export class JumbleLetter extends DraggableTile<JumbleLetterConfig> {
  /** Its place in the word, which the word's container keeps. */
  declare startingPosition: Point
  /** Where it stood when it was taken up. */
  declare private formerIndex: number
  declare private isLifted: boolean
  declare private movement?: KitTween

  override getName(): string {
    return this.config.letter.trim() || lang.activity.player.games.wordJumble.blank
  }

  move({ x: targetX, y: targetY }: Point, duration = RETURN_DURATION): void {
    const rootSprite = this.getRootSprite()
    this.movement = this.game.getTweenController().tweenBasicMove({ rootSprite, targetX, targetY, duration }).start()
  }

  protected override _onDragStart(pointer: Point): void {
    this.startedDrag = true
    this.formerIndex = this.config.wordContainer.indexOf(this)
    // A glide that is still running would pull the letter away from the pointer.
    this.movement?.stop()
    this.game.getSoundController().playMouseClick()
    this.pointerDeltaX = this.getX() - pointer.x
    this.pointerDeltaY = this.getY() - pointer.y
  }

  protected override _onDragUpdate(pointer: Point): void {
    super._onDragUpdate(pointer)
    this.bringToTop()
    this.config.wordContainer.onDragLetter(this)
  }

  protected override _onDragStop(): void {
    this.startedDrag = false
    this.move(this.startingPosition)
  }

  protected override _onDragCancel(): void {
    this.startedDrag = false
    // moveLetter returns at once if the order has not changed, so the glide home is started here
    // in any case.
    this.config.wordContainer.moveLetter(this, this.formerIndex)
    this.move(this.startingPosition)
  }

  protected override _onKeyboardLift(): void {
    if (this.isLifted) {
      this.drop()
      return
    }
    // There is one slot for this callback. Whatever holds it, such as another lifted letter, must
    // end first, because its drop empties the slot and would otherwise wipe out the new callback.
    this.stage.input.onInterrupt?.()
    this.stage.input.onInterrupt = () => this.drop()
    this.isLifted = true
    this.formerIndex = this.config.wordContainer.indexOf(this)
    this.pickUp()
    this.bringToTop()
    this.getRootSprite().setAttribute('aria-pressed', 'true')
    this.stage.announce(stringFormat(lang.activity.player.games.wordJumble.lifted, this.getName()))
  }

  protected override _onKey({ key }: KeyboardEvent): boolean {
    const { wordContainer } = this.config
    const step = wordContainer.getStepOfKey(key)
    const target = wordContainer.indexOf(this) + step
    if (!this.isLifted) {
      if (step) wordContainer.focusLetter(target)
      return step !== 0
    }
    // A lifted letter at index 2 goes to 3 on a step of 1, and Escape takes it back to where it
    // was lifted. Steps past either end are ignored by moveLetter. Tab drops the letter where it
    // stands.
    if (step || key === 'Escape') wordContainer.moveLetter(this, step ? target : this.formerIndex)
    if (key === 'Escape' || key === 'Tab') this.drop()
    return step !== 0 || key === 'Escape'
  }

  private drop(): void {
    this.stage.input.onInterrupt = undefined
    this.isLifted = false
    this.growBy(0, 0)
    this.getRootSprite().setAttribute('aria-pressed')
  }
}
