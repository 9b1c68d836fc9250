/*
 * Draws one card and moves it between the two piles and the middle of its table. Sides, buttons
 * and cover are made once on creation; after that a change of side only switches what is visible.
 * Flights and flips disable both buttons first, and they work again when the card has come to rest
 * in the middle, so a press can't start a second tween during the first. A card on a pile stays
 * disabled until it is called in again. Which card follows is left to the owner, through `onNext`.
 */
import { lang } from '#foundation/locale/lang.ts'
import { type GameItem, nameOfItem } from '../../engine/GameContent.ts'
import type { KitTween } from '../../kit/KitTween.ts'
import { type ContainerConfig, ContainerObject } from '../../objects/ContainerObject.ts'
import { FONTS } from '../../objects/GAME_COMPONENTS.ts'
import { captionPicture } from '../../objects/GameTile.ts'
import { requireConfig } from '../../objects/requireConfig.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'
import { TileButton } from '../../objects/TileButton.ts'
import { FLASH_CARD } from './FLASH_CARD.ts'

export interface FlashcardSides {
  frontSideData?: GameItem
  backSideData?: GameItem
}

export interface FlashcardConfig extends ContainerConfig {
  flashcard: FlashcardSides
  onNext(): void
}

const { INNER_PADDING, BUTTONS, POSITIONING } = FLASH_CARD
/** The share of a card that a text may cover of its picture. */
const CAPTION_HEIGHT = 0.4
/**
 * The limit for a text that shares its side with a picture; a text alone is limited by `FONTS`
 * instead.
 */
const CAPTION_FONT_SIZE = 40

/** A card with two sides, and its two buttons below it. It lies covered in a pile until it comes to the middle. */
export class Flashcard extends ContainerObject<FlashcardConfig> {
  /**
   * False for the back and for a covered card alike. `declare` emits no field, so nothing set in
   * `_create` is reset, should that run within the base constructor.
   */
  declare private isShowingFront: boolean
  declare private flipButton: TileButton
  declare private nextButton: TileButton
  declare private cover: SpriteObject

  protected override _initializeConfig(config: FlashcardConfig): void {
    super._initializeConfig(config)
    requireConfig(config, 'flashcard')
  }

  protected override _create(): void {
    super._create()
    const { activityGame, width, height, flashcard, onNext } = this.config
    const { flipButton, nextButton } = lang.activity.player.games.flashcards
    this.place(new SpriteObject({ activityGame, spriteId: 'FLASH_CARD', width, height }))
    // Either side may be missing. Nothing is laid out for it then, and `showSide` has nothing to
    // switch.
    for (const side of [flashcard.frontSideData, flashcard.backSideData]) if (side) this.layOutSide(side)
    this.flipButton = this.createButton(flipButton, () => this.turnOver())
    this.nextButton = this.createButton(nextButton, onNext)
    this.cover = this.place(new SpriteObject({ activityGame, spriteId: 'CARD_BACK', width, height }))
    // Has to come last, since it sets the visibility of both buttons and of the cover.
    this.showSide(undefined)
  }

  positionRightSideInactive(): KitTween {
    return this.moveToPile(1, 0)
  }

  positionLeftSideInactive(delay: number): KitTween {
    return this.moveToPile(-1, delay)
  }

  /** It can be flipped once it has arrived. */
  positionActive(): void {
    // The card before it may still be on its way out, so this one is raised first, and uncovered
    // before it flies in.
    this.bringToTop()
    this.showSide('frontSideData')
    this.moveTo(0, 0, 1, 1, 0).onComplete.add(() => this.handOver())
  }

  private layOutSide({ image, text }: GameItem): void {
    const padding = 2 * this.stage.grow(INNER_PADDING)
    const [width, height] = [this.config.width - padding, this.config.height - padding]
    if (image) this.place(image).resizeMaintainingAspectRatio(width, height)
    if (!text) return
    // A caption gets 0.4 of the inner height and the smaller share of the side; a text without a
    // picture may fill all of it.
    const limit = image ? CAPTION_FONT_SIZE : FONTS.SIZE.OVERRIDE_MAX_FLASHCARDS
    this.place(text).fitInto(width, height * (image ? CAPTION_HEIGHT : 1), limit)
    if (image) captionPicture(image, text)
  }

  private createButton(text: string, onClick: () => void): TileButton {
    const { activityGame, width, height } = this.config
    const button = new TileButton({
      activityGame,
      width: (width - 2 * BUTTONS.LEFT_RIGHT_PADDING - BUTTONS.SPACING) / 2,
      height: height * BUTTONS.SIZE.HEIGHT,
      text,
      onClick,
    })
    button.enabled(false)
    // Both buttons start in the right half. On a card 416 wide each is (416 - 16 - 16) / 2 = 192
    // wide and x is 208 - 8 - 96 = 104; mirrored to -104, the other leaves the gap of 16 between
    // them.
    const x = width / 2 - BUTTONS.LEFT_RIGHT_PADDING - button.getWidth() / 2
    return this.place(button, x, height / 2 + this.stage.grow(BUTTONS.TOP_PADDING) + button.getHeight() / 2)
  }

  /** Without a side, the card is covered and has no buttons. */
  private showSide(shown: keyof FlashcardSides | undefined): void {
    const { flipButton, flipAgainButton } = lang.activity.player.games.flashcards
    for (const name of ['frontSideData', 'backSideData'] as const) {
      const { image, text } = this.config.flashcard[name] ?? {}
      for (const part of [image, text]) part?.setVisible(name === shown)
    }
    this.isShowingFront = shown === 'frontSideData'
    this.nextButton.setVisible(shown === 'backSideData')
    this.flipButton.setVisible(shown !== undefined)
    this.cover.setVisible(!shown)
    if (!shown) return
    this.flipButton.setText(this.isShowingFront ? flipButton : flipAgainButton)
    // On the front, Flip takes the place of the hidden Next; on the back it moves to the mirrored
    // place on the left.
    this.flipButton.setX(this.nextButton.getX() * (this.isShowingFront ? 1 : -1))
  }

  private turnOver(): void {
    this.enableButtons(false)
    this.game.getTweenController().playFlipTween({
      rootSprite: this.getRootSprite(),
      // The side is swapped between the two halves of the flip, and the buttons come back only
      // after the second.
      onCompletePart1: () => this.showSide(this.isShowingFront ? 'backSideData' : 'frontSideData'),
      onCompletePart2: () => this.handOver(),
    })
  }

  /** The card has come to rest: it is read out, and the button that goes on gets the focus. */
  private handOver(): void {
    const side = this.config.flashcard[this.isShowingFront ? 'frontSideData' : 'backSideData']
    const button = (this.isShowingFront ? this.flipButton : this.nextButton).getRootSprite()
    this.enableButtons(true)
    // If the button can't be reached, the card neither takes the focus nor is read out.
    if (!button.isReachable) return
    button.focus()
    this.stage.announce(nameOfItem(side))
  }

  private moveToPile(side: number, delay: number): KitTween {
    const { WIDTH, HEIGHT } = POSITIONING.INACTIVE.ROOT_SPRITE_SIZE
    const { x, y } = this.placeOfPile(side)
    // Covered before it leaves, so neither side shows on the flight or in the pile.
    this.showSide(undefined)
    return this.moveTo(x, y, WIDTH, HEIGHT, delay)
  }

  private placeOfPile(side: number) {
    const { width, height, isUpright } = this.stage
    const { HEIGHT, UPRIGHT_HEIGHT } = POSITIONING.INACTIVE.SIZE
    // Measured from the middle: on a stage 1000 wide the piles are centred at -500 and 500. With a
    // share of 0.5, y is 0; on an upright stage 1500 high it is 1500 * (0.18 - 0.5) = -480.
    return { x: (side * width) / 2, y: height * ((isUpright ? UPRIGHT_HEIGHT : HEIGHT) - 0.5) }
  }

  private moveTo(targetX: number, targetY: number, widthShare: number, heightShare: number, delay: number): KitTween {
    const size = { targetWidth: this.getWidth() * widthShare, targetHeight: this.getHeight() * heightShare }
    this.enableButtons(false)
    return this.game
      .getTweenController()
      .tweenMoveGrow({ rootSprite: this.getRootSprite(), targetX, targetY, ...size, delay, autoStart: true })
  }

  private enableButtons(areEnabled: boolean): void {
    this.flipButton.enabled(areEnabled)
    this.nextButton.enabled(areEnabled)
  }
}
