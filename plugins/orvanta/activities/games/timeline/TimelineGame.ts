/*
 * Turns the stored rows into points on a timeline, builds the board from them and hands its
 * answers to the tile bank. The container comes before the bank because its answers are filled in
 * while it is created.
 */
import { lang } from '#foundation/locale/lang.ts'
import { textOf } from '../../engine/GameContent.ts'
import { SortingGame } from '../SortingGame.ts'
import { timelineModeOf } from './checkTimeline.ts'
import { TimelineContainer } from './TimelineContainer.ts'
import { placeOnTimeline } from './timelinePoints.ts'

/** Each tile goes to its point in time. */
export class TimelineGame extends SortingGame {
  protected override initializeGameInformation(): void {
    this.setGameInformation(lang.activity.player.games.timeline)
  }

  override create(): void {
    super.create()
    const [bank, board] = this.getBankAndBoard()
    // The second cell is skipped, as it belongs to the relationship column, which holds no content
    // of the game.
    const rows = this.getRows().map(([item, , label, time]) => ({
      item: item!,
      label: textOf(label),
      storedTime: textOf(time),
    }))
    const points = placeOnTimeline(rows, timelineModeOf(this.getBlobData()))
    const timeline = new TimelineContainer({ activityGame: this, ...board, points })
    timeline.setXY(board.x, board.y)
    this.createBank(bank, timeline.answers, 'HORIZONTAL')
  }
}
