/*
 * Makes the pages of the game, each from the text and the selectedWords of one item. Words and
 * gaps come from the same sentence through wordsOf and listGaps, so a gap's position is a valid
 * index into sentenceWords.
 */
import { lang } from '#foundation/locale/lang.ts'
import { PagedGame } from '../PagedGame.ts'
import { listGaps, wordsOf } from './gaps.ts'
import { MissingWordsPage } from './MissingWordsPage.ts'

/** Sentences with gaps, into which their words are dragged. */
export class MissingWordsGame extends PagedGame {
  protected override initializeGameInformation(): void {
    this.setGameInformation(lang.activity.player.games.missingWords)
  }

  override create(): void {
    super.create()
    const { contentArea } = this.getLayoutController().getLayout<'GAME_LEFT_ITEMS_RIGHT'>().areas
    const { itemBankArea } = contentArea
    // An upright page gets the whole content area, because MissingWordsPage then cuts the bank's
    // room out of it and leaves itemBankArea alone.
    const gameContentArea = this.getEngineGame().isUpright ? contentArea : contentArea.gameContentArea
    this.createPages({ gameContentArea, itemBankArea }, (page, [item]) => {
      const sentence = item?.text?.config.text ?? ''
      const missingWords = listGaps(sentence, item?.extra.selectedWords)
      return new MissingWordsPage({ ...page, sentenceWords: wordsOf(sentence), missingWords })
    })
  }
}
