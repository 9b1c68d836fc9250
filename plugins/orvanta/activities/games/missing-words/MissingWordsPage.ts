/*
 * Puts a sentence and its word bank on one sliding page and counts the gaps that are still open.
 * The bank is made first, because the sentence needs its tiles to assign them to slots. A right
 * drop comes back from the tile through increaseScore, which announces the word or, at the last
 * gap, shows a tick and completes the page.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { type Area, splitArea } from '../../engine/buildLayout.ts'
import { createTick } from '../../objects/createTick.ts'
import { type PageConfig, SlidingPage } from '../../objects/SlidingPage.ts'
import type { MissingWord } from './gaps.ts'
import { MissingWordsSentence } from './MissingWordsSentence.ts'
import { MissingWordsTileBank } from './MissingWordsTileBank.ts'

export interface MissingWordsPageConfig extends PageConfig {
  sentenceWords: string[]
  missingWords: MissingWord[]
}

const GAP = 10
/** Of a bank that stands below its sentence. */
const ROW_HEIGHT = 96

/** One sentence and its bank. It gives its point when its last gap is filled. */
export class MissingWordsPage extends SlidingPage<MissingWordsPageConfig> {
  declare private openGaps: number
  declare private bank: MissingWordsTileBank

  protected override _create(): void {
    super._create()
    const { activityGame, sentenceWords, missingWords } = this.config
    const [sentence, words] = this.getAreas()
    const scrollMode = this.stage.isUpright ? 'HORIZONTAL' : 'VERTICAL'
    // Has to count the same list from which the bank makes its tiles, or the page would complete
    // too early or not at all.
    this.openGaps = missingWords.length
    this.bank = new MissingWordsTileBank({ activityGame, ...words, scrollMode, missingWords, page: this })
    // The bank's own _create fills dragTiles, so they are read from the finished bank.
    const { dragTiles } = this.place(this.bank, words.x, words.y)
    this.place(
      new MissingWordsSentence({ activityGame, ...sentence, sentenceWords, missingWords, dragTiles }),
      sentence.x,
      sentence.y,
    )
    this.addPaginationBar()
  }

  increaseScore(word: string): void {
    // With three gaps, the first two drops leave 2 and 1 and only announce their word; the third
    // leaves 0 and goes on to the tick.
    if (--this.openGaps > 0) {
      this.stage.announce(stringFormat(lang.activity.player.games.missingWords.wordPlaced, word))
      return
    }
    this.place(createTick(this.game, 96), this.bank.getX(), this.bank.getY())
    this.complete()
  }

  /** On an upright stage both are as wide as that, and the words stand below the sentence. */
  private getAreas(): [sentence: Area, words: Area] {
    const area = this.getAreaAboveBar()
    if (!this.stage.isUpright) return [area, this.config.itemBankArea]
    // If grow left both numbers as they are, an area 500 high would give the sentence 500 - 10 -
    // 96 = 394.
    const [gap, height] = [this.stage.grow(GAP), this.stage.grow(ROW_HEIGHT)]
    return splitArea(area, area.height - gap - height, gap)
  }
}
