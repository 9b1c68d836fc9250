import { ActivityGame } from '../engine/ActivityGame.ts'
import type { GameItem } from '../engine/GameContent.ts'
import type { PageConfig, SlidingPage } from '../objects/SlidingPage.ts'

/** The base of the games that show one row at a time, each on a page that gives one point. */
export class PagedGame extends ActivityGame {
  private contentContainers: SlidingPage[] = []
  private currentContentIndex = 0

  override setMaxScore(): void {
    this.getScoreController().setMaxScore(this.contentContainers.length)
  }

  override pageForward(): void {
    this.turnPage(0)?.moveToRightTween()
    this.turnPage(-1)?.moveToCenterFromLeft()
  }

  override pageBackward(): void {
    this.turnPage(0)?.moveToLeftTween()
    this.turnPage(1)?.moveToCenterFromRight()
  }

  protected override onExitStartGame(): void {
    super.onExitStartGame()
    this.turnPage(0)?.moveToCenterFromRight()
  }

  protected createPages(
    areas: Pick<PageConfig, 'gameContentArea' | 'itemBankArea'>,
    createPage: (config: PageConfig, row: (GameItem | undefined)[]) => SlidingPage,
  ): void {
    const rows = this.getRows()
    const rightOffscreenPosition = 2 * this.getEngineGame().width
    const shared = { activityGame: this, ...areas, totalPages: rows.length, rightOffscreenPosition }
    this.contentContainers = rows.map((row, contentIndex) => createPage({ ...shared, contentIndex }, row))
    for (const page of this.contentContainers) page.moveToRightInstant()
  }

  /** Goes on by so many pages, round the ends, and answers with the one that it has come to. */
  private turnPage(step: number): SlidingPage | undefined {
    const count = this.contentContainers.length
    this.getEngineGame().input.cancel()
    this.currentContentIndex = (this.currentContentIndex + step + count) % count
    return this.contentContainers[this.currentContentIndex]
  }
}
