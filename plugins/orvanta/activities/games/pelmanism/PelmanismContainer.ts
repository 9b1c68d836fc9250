/*
 * Deals shuffled cards into a centred grid and runs the tries. A pressed card goes through turn,
 * which collects up to two in turned, and the flip of the second one ends in judge. A pair is
 * marked and scored at once, while a wrong try is scored and flipped back after LOOKING_TIME.
 * Until turned is emptied, no further card can be turned.
 */
import type { GameItem } from '../../engine/GameContent.ts'
import { type ContainerConfig, ContainerObject } from '../../objects/ContainerObject.ts'
import { requireConfig } from '../../objects/requireConfig.ts'
import { PelmanismTile } from './PelmanismTile.ts'
import { getPelmanismGrid } from './pelmanismGrid.ts'

export interface PelmanismData {
  pelmanismTilesLinkData: { tileDataA: GameItem; tileDataB: GameItem }[]
}

export interface PelmanismConfig extends ContainerConfig {
  pelmanismData: PelmanismData
}

const INNER_PADDING = { LEFT_RIGHT: 12, TOP_BOTTOM: 4 }
const CONTENT_SPACING = 10
/** How long a wrong pair stays up, in milliseconds. */
const LOOKING_TIME = 1000

/** The shuffled cards in their grid, and the rule by which two of them are turned. */
export class PelmanismContainer extends ContainerObject<PelmanismConfig> {
  /** The cards of the try that is under way. */
  declare private turned: PelmanismTile[]

  protected override _initializeConfig(config: PelmanismConfig): void {
    super._initializeConfig(config)
    requireConfig(config, 'pelmanismData')
  }

  protected override _create(): void {
    super._create()
    const { activityGame, width, height, pelmanismData } = this.config
    // Both cards of a row get its index as their pair. They are matched by that and not by their
    // content, so two rows that look alike are still separate pairs.
    const cards = pelmanismData.pelmanismTilesLinkData.flatMap(({ tileDataA, tileDataB }, pair) =>
      [tileDataA, tileDataB].map((item) => ({ item, pair })),
    )
    const { colCount, rowCount } = getPelmanismGrid(cards.length, this.stage.isUpright)
    // A card together with its spacing. One spacing is added to the room because n cards have n -
    // 1 between them: with a width of 614 and 4 columns, (614 - 24 + 10) / 4 = 150, so cards are
    // 140 wide and 4 * 140 + 3 * 10 = 590 fills the room.
    const across = (width - 2 * INNER_PADDING.LEFT_RIGHT + CONTENT_SPACING) / colCount
    const down = (height - 2 * INNER_PADDING.TOP_BOTTOM + CONTENT_SPACING) / rowCount
    const size = { width: across - CONTENT_SPACING, height: down - CONTENT_SPACING }
    const onPress = (card: PelmanismTile) => this.turn(card)
    this.turned = []
    activityGame.shuffle(cards).forEach((card, index) => {
      // Counted from the grid's centre: 4 columns stand at -1.5, -0.5, 0.5 and 1.5 times across.
      const x = ((index % colCount) - (colCount - 1) / 2) * across
      const y = (Math.floor(index / colCount) - (rowCount - 1) / 2) * down
      this.place(new PelmanismTile({ activityGame, ...size, ...card, number: index + 1, onPress }), x, y)
    })
  }

  private turn(card: PelmanismTile): void {
    // Found cards stay face up, so this passes over them too, as well as over a third card while
    // two are being judged or looked at.
    if (card.isFaceUp || this.turned.length === 2) return
    // Read before the push: if it is undefined, this card opens the try, and its flip gets no
    // callback.
    const [first] = this.turned
    this.turned.push(card)
    this.game.getSoundController().playMouseClick()
    card.flip(first && (() => this.judge(first.config.pair === card.config.pair)))
  }

  private judge(isPair: boolean): void {
    const scores = this.game.getScoreController()
    if (isPair) {
      // splice(0) hands out the cards and empties turned in one step, which opens the next try.
      for (const card of this.turned.splice(0)) card.markAsFound()
      scores.onCorrectAnswer()
      return
    }
    scores.onIncorrectAnswer()
    // Both cards stay in turned until the event comes, and that keeps turn closed meanwhile.
    this.game.getTimer().addTimerEvent(LOOKING_TIME, () => {
      for (const card of this.turned.splice(0)) card.flip()
    })
  }
}
