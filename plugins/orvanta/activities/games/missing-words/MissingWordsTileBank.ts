/*
 * Fills a scrolling bank with one draggable tile for each missing word. Tiles in a vertical bank
 * take its whole content width, while those in a horizontal one get a computed share of it. Each
 * tile carries the page in its config and reports a right drop there directly, without going
 * through the bank.
 */
import { foldCase } from '#foundation/locale/foldCase.ts'
import { DraggableTile } from '../../objects/DraggableTile.ts'
import type { TileConfig } from '../../objects/GameTile.ts'
import { type ScrollConfig, ScrollContainer } from '../../objects/scrolling/ScrollContainer.ts'
import { shuffleUnsolved } from '../../objects/shuffleUnsolved.ts'
import { TextObject } from '../../objects/TextObject.ts'
import type { MissingWord } from './gaps.ts'

/**
 * Only what a tile needs of its page, which spares an import of MissingWordsPage, as that imports
 * this bank.
 */
interface Page {
  increaseScore(word: string): void
}

export interface WordBankConfig extends ScrollConfig {
  missingWords: MissingWord[]
  page: Page
}

const TILE_HEIGHT = 52
/** Of words that stand side by side. */
const MOST_IN_SIGHT = 4.5

/** The missing words of one sentence, shuffled. */
export class MissingWordsTileBank extends ScrollContainer<WordBankConfig> {
  /**
   * In shuffled order, so an index here doesn't lead to the same word in missingWords.
   */
  declare dragTiles: DraggableTile[]

  protected override _create(): void {
    super._create()
    const { activityGame, missingWords, page, scrollMode } = this.config
    const [width, height] = [this.getContentAreaWidth(), this.stage.grow(TILE_HEIGHT)]
    // The length from getLengthOfEach is held between width / 4.5 and width / 3: in a bank 450
    // wide, a tile is at least 100 and at most 150.
    const ofEach = Math.max(width / MOST_IN_SIGHT, Math.min(width / 3, this.getLengthOfEach(missingWords.length)))
    const size = scrollMode === 'VERTICAL' ? { width, height } : { width: ofEach, height: this.getRoomBesideBar() }
    const words = missingWords.map(({ text }) => text)
    // Case is folded as in the sentence's matching, so words that can fill each other's slots
    // count as the same here too.
    this.dragTiles = shuffleUnsolved(words, foldCase, activityGame.random).map(
      (text) => new PageDragTile({ activityGame, ...size, textObject: new TextObject({ activityGame, text }), page }),
    )
    for (const tile of this.dragTiles) this.addGameObject(tile)
  }
}

/** A right drop counts for its page, which gives the point. */
class PageDragTile extends DraggableTile<TileConfig & { page: Page }> {
  override increaseCorrectScore(): void {
    this.config.page.increaseScore(this.getName())
  }
}
