/*
 * Puts the leaderboard of a class in the centre and the details of the selected row on the right.
 * Both sides are given the same Leaderboard, which is how a click on the left reaches the right.
 * The view also keeps that board fresh, on award changes and on a new day, and ends these
 * subscriptions when it is destroyed.
 */
import { reaction } from 'mobx'
import { UserContext } from '#foundation/users/UserContext.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { today } from '#foundation/utils/schoolClock.ts'
import { ClassService } from '../class-page/services/ClassService.ts'
import { viewOf } from '../class-page/shell/ClassModule.tsx'
import { ClassPageView } from '../class-page/shell/ClassPageView.ts'
import { BadgeLeaderboard } from './BadgeLeaderboard.tsx'
import { awardChanges } from './badgeClient.ts'
import { Leaderboard } from './Leaderboard.ts'
import { LeaderboardDetails } from './LeaderboardDetails.tsx'

/** Who has earned which badges in a class, beside the details of one row. */
export class ClassLeaderboardView extends ClassPageView {
  override afterRender(): void {
    super.afterRender()
    this.setLayoutModifiers(this.LAYOUT_MODIFIERS.ALT!)
    const { classId, classDetail } = this.context
    const reader = { isStudent: UserContext.isStudent(), personId: UserStore.user?.id }
    const board = new Leaderboard({ ...classDetail, id: classDetail.id ?? classId }, reader)
    void this.renderCenter(viewOf(() => <BadgeLeaderboard board={board} onRowDidClick={() => this.showDetail(true)} />))
    void this.renderRight(
      viewOf(() => <LeaderboardDetails board={board} />),
      true,
    )
    this.showDetail(false)

    // Passing false keeps the selected row, so a change from elsewhere doesn't move the user to
    // the first row.
    const follow = () => board.refresh(false)
    awardChanges.subscribe(follow)
    this.untilDestroyed(() => awardChanges.unsubscribe(follow))
    this.untilDestroyed(reaction(today, follow))
    // Runs only when a selection appears or goes, not on a move from one row to another. The first
    // rows to arrive select a row and so open the details, if there is room for them.
    this.untilDestroyed(
      reaction(
        () => board.selected !== undefined,
        (hasRow) => this.showDetail(hasRow && this.hasRoomForDetail),
      ),
    )
    void board.refresh()
    // The tree tells a student nothing of her class's dates.
    if (classDetail.startDate) return
    // The rows are already asked for by now and don't wait for this date. If it can't be had, the
    // failure is logged and the board goes on without it.
    ClassService.getClassDetails(classId).then(
      ({ data }) => data && board.setClassStart(data.startDate),
      (error) => ErrorLog.error('ClassLeaderboardView -> getClassDetails', error),
    )
  }
}
