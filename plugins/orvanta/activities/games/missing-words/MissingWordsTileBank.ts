import { foldCase } from '#foundation/locale/foldCase.ts'
import { DraggableTile } from '../../objects/DraggableTile.ts'
import type { TileConfig } from '../../objects/GameTile.ts'
import { type ScrollConfig, ScrollContainer } from '../../objects/scrolling/ScrollContainer.ts'
import { shuffleUnsolved } from '../../objects/shuffleUnsolved.ts'
import { TextObject } from '../../objects/TextObject.ts'
import type { MissingWord } from './gaps.ts'

interface Page {
  increaseScore(word: string): void
}

export interface WordBankConfig extends ScrollConfig {
  missingWords: MissingWord[]
  page: Page
}

const TILE_HEIGHT = 52

/** The missing words of one sentence, shuffled. */
export class MissingWordsTileBank extends ScrollContainer<WordBankConfig> {
  declare dragTiles: DraggableTile[]

  protected override _create(): void {
    super._create()
    const { activityGame, missingWords, page } = this.config
    const size = { width: this.getContentAreaWidth(), height: this.stage.grow(TILE_HEIGHT) }
    const words = missingWords.map(({ text }) => text)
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
