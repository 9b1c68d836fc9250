/*
 * Builds a scrolling list of rows, each showing the first cell of a pair beside an empty slot, and
 * a bank of tiles in the other area. The rows come first, because the bank is made from the slots
 * they hold.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ScrollContainer } from '../../objects/scrolling/ScrollContainer.ts'
import { shareSlots } from '../../objects/TileBank.ts'
import { fitTileHeight } from '../../objects/tileSizes.ts'
import { SortingGame } from '../SortingGame.ts'
import { halfOfRow, MatchingContainer } from './MatchingContainer.ts'

/** Each tile goes beside its partner. */
export class MatchingGame extends SortingGame {
  protected override initializeGameInformation(): void {
    this.setGameInformation(lang.activity.player.games.matching)
  }

  override create(): void {
    super.create()
    const { gameContentArea, itemBankArea } =
      this.getLayoutController().getLayout<'GAME_LEFT_ITEMS_RIGHT'>().areas.contentArea
    const list = new ScrollContainer({ activityGame: this, ...gameContentArea })
    list.setXY(gameContentArea.x, gameContentArea.y)

    const pairs = this.getRows().map(([item, match]) => [item!, match!] as const)
    const width = list.getRoomBesideBar()
    // One height serves all rows. It is fitted to both cells of each pair at half the row's width,
    // since a match has to fit its slot just as an item fits its tile.
    const height = fitTileHeight(
      this.getEngineGame(),
      pairs.flat(),
      halfOfRow(width),
      list.getLengthOfEach(pairs.length),
    )
    const places = pairs.map(([{ text, image, look }, item]) => {
      const row = new MatchingContainer({ activityGame: this, width, height, textObject: text, spriteObject: image })
      list.addGameObject(row)
      // The look is that of the tile shown in the row, not of the match that goes into the slot.
      return { item, slot: row.getDropContainer(), look }
    })
    this.createBank(itemBankArea, shareSlots(places))
  }
}
