/*
 * Shows a card with two sides and turns it when told to; whether a press may turn it is decided
 * behind onPress. Both sides are built in _create, and showSide then brings the visible one, and
 * the card's spoken name, in line with isFaceUp. A flip changes isFaceUp at once, but swaps the
 * sides only when the first part of its tween is over.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { type GameItem, nameOfItem } from '../../engine/GameContent.ts'
import { type ContainerConfig, ContainerObject } from '../../objects/ContainerObject.ts'
import { createTick } from '../../objects/createTick.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'

export interface PelmanismTileConfig extends ContainerConfig {
  item: GameItem
  /** The same for the two cards of a pair. */
  pair: number
  /** Its place in the grid, from 1. */
  number: number
  onPress(card: PelmanismTile): void
}

const PADDING = 12
/** The card's lower edge. */
const EDGE = 6
/** The most that a text takes of a card which has a picture too. */
const CAPTION_HEIGHT = 0.6

/** A card. While it lies face down, its face isn't on the stage at all. */
export class PelmanismTile extends ContainerObject<PelmanismTileConfig> {
  /**
   * Changes as a flip starts and not as it ends, so a second press during the tween already finds
   * the card face up.
   */
  declare isFaceUp: boolean
  declare private face: SpriteObject
  declare private back: SpriteObject

  protected override _create(): void {
    super._create()
    const { activityGame, width, height, onPress } = this.config
    const root = this.getRootSprite()
    this.isFaceUp = false
    this.back = this.place(new SpriteObject({ activityGame, spriteId: 'CARD_BACK', width, height }))
    // Not placed here, unlike the back, as showSide adds it to the stage when the card is turned
    // up.
    this.face = new SpriteObject({ activityGame, spriteId: 'FLASH_CARD', width, height })
    this.layOutFace()
    // A release counts only while the pointer is over the card, so moving away calls the press
    // off. onActivate has no such condition.
    root.makeButton({ onRelease: (pointer) => root.covers(pointer) && onPress(this), onActivate: () => onPress(this) })
    this.showSide()
  }

  flip(onCompletePart2?: () => void): void {
    this.isFaceUp = !this.isFaceUp
    // Spoken only on the way up; a card that is turned back is not announced.
    if (this.isFaceUp) this.stage.announce(nameOfItem(this.config.item))
    this.game
      .getTweenController()
      .playFlipTween({ rootSprite: this.getRootSprite(), onCompletePart1: () => this.showSide(), onCompletePart2 })
  }

  markAsFound(): void {
    const tick = createTick(this.game)
    // With a tick 30 wide, its centre lies 10 in from the card's right edge, so 5 of it stick out
    // there.
    const inset = tick.getWidth() / 3
    this.place(tick, this.getWidth() / 2 - inset, inset - this.getHeight() / 2)
    this.getRootSprite().inputEnabled = false
  }

  private layOutFace(): void {
    const { text, image } = this.config.item
    const [width, height] = [this.getWidth() - 2 * PADDING, this.getHeight() - 2 * PADDING - EDGE]
    // Beside a picture, in a height of 100, a text gets its least height if that is between 30 and
    // 60: 45 stays 45, 20 becomes 30, and 80 becomes 60. Without a picture the text may take the
    // full height.
    const caption = text && Math.min(Math.max(text.getLeastHeight(width), height * 0.3), height * CAPTION_HEIGHT)
    text?.fitInto(width, image ? caption! : height)
    const textHeight = text?.getHeight() ?? 0
    // Comes after fitInto, since the picture gets the height that the fitted text leaves.
    image?.resizeMaintainingAspectRatio(width, height - textHeight)
    // Picture and text are stacked and centred above the lower edge. A picture 70 high and a text
    // of 30 have their centres at -(30 + 6) / 2 = -18 and (70 - 6) / 2 = 32, so they meet at 17
    // and reach from -53 to 47.
    if (image) this.face.place(image, 0, -(textHeight + EDGE) / 2)
    if (text) this.face.place(text, 0, ((image?.getHeight() ?? 0) - EDGE) / 2)
  }

  private showSide(): void {
    const { card, openCard } = lang.activity.player.games.pelmanism
    const { number, item } = this.config
    if (this.isFaceUp) this.place(this.face)
    else this.face.getRootSprite().remove()
    this.back.setVisible(!this.isFaceUp)
    const name = this.isFaceUp ? stringFormat(openCard, number, nameOfItem(item)) : stringFormat(card, number)
    this.getRootSprite().describe('button', name)
  }
}
