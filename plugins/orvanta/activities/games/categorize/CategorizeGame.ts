/*
 * Turns rows into columns, slots and answers, in that order: rows are grouped by label, each
 * category gets a column, and each item a slot in it. The columns must come first, because the
 * slots add themselves to a column's list and take their size from the first one. The bank comes
 * last and gets each item with the slots that accept it.
 */
import { lang } from '#foundation/locale/lang.ts'
import { textOf } from '../../engine/GameContent.ts'
import { fitTileHeight } from '../../objects/tileSizes.ts'
import { SortingGame } from '../SortingGame.ts'
import { CategoryContainer } from './CategoryContainer.ts'
import { CategoryItemContainer } from './CategoryItemContainer.ts'
import { groupByCategory } from './checkCategorize.ts'

const COLUMN_SPACING = 10

/** Each tile goes into the column of its category. */
export class CategorizeGame extends SortingGame {
  protected override initializeGameInformation(): void {
    this.setGameInformation(lang.activity.player.games.categorize)
  }

  override create(): void {
    super.create()
    const [bank, board] = this.getBankAndBoard()
    const rows = this.getRows().map(([label, , item]) => ({ label: textOf(label), item: item! }))
    const categories = groupByCategory(rows, ({ label }) => label)
    // One spacing is added because there is one gap fewer than columns. A board of 620 with three
    // categories gives a pitch of 210, so columns of 200 lie at -210, 0 and 210 from its centre.
    const pitch = (board.width + COLUMN_SPACING) / categories.length
    const columns = categories.map(({ label: text }, index) => {
      const size = { width: pitch - COLUMN_SPACING, height: board.height }
      const column = new CategoryContainer({ activityGame: this, ...size, text })
      column.setXY(board.x + (index - (categories.length - 1) / 2) * pitch, board.y)
      return column
    })

    // The size of a slot must not tell what belongs in it.
    const list = columns[0]!.getScrollContainer()
    const width = list.getRoomBesideBar()
    const items = rows.map(({ item }) => item)
    // The fullest category decides for all columns.
    const fitting = list.getLengthOfEach(Math.max(...categories.map(({ rows }) => rows.length)))
    const slot = { activityGame: this, width, height: fitTileHeight(this.getEngineGame(), items, width, fitting) }
    const answers = categories.flatMap(({ rows }, index) => {
      const categoryContainer = columns[index]!
      // All items of a category share these slots, so any of them will do.
      const slots = rows.map(() => new CategoryItemContainer({ ...slot, categoryContainer }).getDropContainer())
      return rows.map(({ item }) => ({ item, slots }))
    })
    this.createBank(bank, answers, 'HORIZONTAL')
  }
}
