/*
 * Builds a scrolling list with one numbered row per item, then a bank for the tiles. The rows must
 * exist before the bank, because each answer pairs an item with the drop container of its own row.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ScrollContainer } from '../../objects/scrolling/ScrollContainer.ts'
import { fitTileHeight } from '../../objects/tileSizes.ts'
import { SortingGame } from '../SortingGame.ts'
import { SEQUENCING_WIDTHS, SequencingContainer } from './SequencingContainer.ts'

/** The tiles go back into the order of their rows. */
export class SequencingGame extends SortingGame {
  protected override initializeGameInformation(): void {
    this.setGameInformation(lang.activity.player.games.sequencing)
  }

  override create(): void {
    super.create()
    const { contentArea } = this.getLayoutController().getLayout<'GAME_LEFT_ITEMS_RIGHT'>().areas
    const area = contentArea.gameContentArea
    const list = new ScrollContainer({ activityGame: this, ...area })
    list.setXY(area.x, area.y)

    const items = this.getRows().map(([item]) => item!)
    const width = list.getRoomBesideBar()
    // The slot fills just a share of the row, so the tiles are measured against that share of the
    // width, not the whole row. One height then serves all the rows.
    const height = fitTileHeight(
      this.getEngineGame(),
      items,
      width * SEQUENCING_WIDTHS.SLOT,
      list.getLengthOfEach(items.length),
    )
    const answers = items.map((item, index) => {
      // Numbers follow the stored order: the item at index 2 belongs in the row numbered 3.
      const row = new SequencingContainer({ activityGame: this, width, height, sequenceNumber: index + 1 })
      list.addGameObject(row)
      return { item, slots: [row.getDropContainer()] }
    })
    this.createBank(contentArea.itemBankArea, answers)
  }
}
