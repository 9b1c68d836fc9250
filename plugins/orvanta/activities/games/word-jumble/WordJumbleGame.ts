/*
 * Builds the pages of the game, each from a row's clue and word. The clue goes to the upper area
 * and the letters to the lower one, and the word is split into capitals before the page gets it.
 */
import { lang } from '#foundation/locale/lang.ts'
import { capitalsOf } from '../../document/letters.ts'
import { textOf } from '../../engine/GameContent.ts'
import { PagedGame } from '../PagedGame.ts'
import { JumbleContentContainer } from './JumbleContentContainer.ts'

/** The letters of each word are put back in order, with the help of a clue. */
export class WordJumbleGame extends PagedGame {
  protected override initializeGameInformation(): void {
    this.setGameInformation(lang.activity.player.games.wordJumble)
  }

  override create(): void {
    super.create()
    const { topContentArea, bottomContentArea } = this.getLayoutController().getLayout<'GAME_BOTTOM_ITEMS_TOP'>().areas
    // Column 1 holds the words. Their spelling is worked out once and used for each page.
    const spelling = this.getSpelling(1)
    this.createPages(
      { gameContentArea: bottomContentArea.gameContentArea, itemBankArea: topContentArea.itemBankArea },
      (page, [clue, word]) =>
        new JumbleContentContainer({ ...page, clue: clue!, correctLetters: capitalsOf(textOf(word), spelling) }),
    )
  }
}
