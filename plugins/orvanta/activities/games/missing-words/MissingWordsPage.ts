import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { createTick } from '../../objects/createTick.ts'
import { type PageConfig, SlidingPage } from '../../objects/SlidingPage.ts'
import type { MissingWord } from './gaps.ts'
import { MissingWordsSentence } from './MissingWordsSentence.ts'
import { MissingWordsTileBank } from './MissingWordsTileBank.ts'

export interface MissingWordsPageConfig extends PageConfig {
  sentenceWords: string[]
  missingWords: MissingWord[]
}

/** One sentence and its bank. It gives its point when its last gap is filled. */
export class MissingWordsPage extends SlidingPage<MissingWordsPageConfig> {
  declare private openGaps: number

  protected override _create(): void {
    super._create()
    const { activityGame, itemBankArea, sentenceWords, missingWords } = this.config
    const area = this.getAreaAboveBar()
    this.openGaps = missingWords.length
    const bank = new MissingWordsTileBank({ activityGame, ...itemBankArea, missingWords, page: this })
    const { dragTiles } = this.place(bank, itemBankArea.x, itemBankArea.y)
    this.place(
      new MissingWordsSentence({ activityGame, ...area, sentenceWords, missingWords, dragTiles }),
      area.x,
      area.y,
    )
    this.addPaginationBar()
  }

  increaseScore(word: string): void {
    if (--this.openGaps > 0) {
      this.stage.announce(stringFormat(lang.activity.player.games.missingWords.wordPlaced, word))
      return
    }
    const { x, y } = this.config.itemBankArea
    this.place(createTick(this.game, 96), x, y)
    this.complete()
  }
}
