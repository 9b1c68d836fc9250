import { ActivityGame } from '../engine/ActivityGame.ts'
import { type Area, splitArea } from '../engine/buildLayout.ts'
import type { ScrollMode } from '../objects/GAME_COMPONENTS.ts'
import { type Answer, TileBank } from '../objects/TileBank.ts'

const ROW_BANK_HEIGHT = 140

/** The base of the games in which each tile of a bank is dragged to its place, for a point. */
export class SortingGame<GameData = unknown> extends ActivityGame<GameData> {
  private tileCount = 0

  override setMaxScore(): void {
    this.getScoreController().setMaxScore(this.tileCount)
  }

  protected createBank(area: Area, answers: Answer[], scrollMode: ScrollMode = 'VERTICAL'): void {
    this.registerGameObject(new TileBank({ activityGame: this, ...area, answers, scrollMode }))
    this.tileCount = answers.length
  }

  /** For a bank above the game. On a tall stage it takes no more than a row of tiles needs. */
  protected getBankAndBoard(): [bank: Area, board: Area] {
    const { areas, contentSpacing } = this.getLayoutController().getLayout<'GAME_BOTTOM_ITEMS_TOP'>()
    const [top, bottom] = [areas.topContentArea.itemBankArea, areas.bottomContentArea.gameContentArea]
    const height = top.height + contentSpacing.height + bottom.height
    const whole = { ...top, height, y: top.y + (height - top.height) / 2 }
    return splitArea(whole, Math.min(top.height, this.getEngineGame().grow(ROW_BANK_HEIGHT)), contentSpacing.height)
  }
}
