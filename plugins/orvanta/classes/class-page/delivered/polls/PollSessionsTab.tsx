/*
 * Lists the sessions in which a class was polled, and lets the user look at, open or delete the
 * chosen one. The tab hands its base class a list and a detail panel. The list gets its rows from
 * ClassService; the panel works from the row it holds and loads only the poll count separately.
 * Deleting goes through a question first, and the deletion is announced only when that question's
 * helper reports success.
 */
import type { ReactNode } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { PollLookups } from '#presenter/polls/service/PollLookups.ts'
import type { PollSession } from '#tenant-server/contract/classes.ts'
import type { ActionSet } from '#ui-kit/legacy/layouts/FormActionMenu.tsx'
import type { ListReply, ReadRequest } from '#ui-kit/legacy/lists/ListSource.ts'
import { ClassService } from '../../services/ClassService.ts'
import { Awaited, Facts } from '../../shell/blocks.tsx'
import { mayManageClasses } from '../../shell/classRules.ts'
import { DetailPanel } from '../../shell/DetailPanel.ts'
import { deleteAfterQuestion } from '../../shell/deleteAfterQuestion.ts'
import { nameLessons } from '../../status/describeStatus.ts'
import { DeliveredList, type RowLook } from '../DeliveredList.tsx'
import { DeliveredTab } from '../DeliveredTab.ts'

/** The sessions in which a class was polled. */
export class PollSessionsTab extends DeliveredTab<PollSession> {
  /**
   * The identifier stands after the spread, so it wins over one that comes in with the options.
   */
  protected override createList(options: object) {
    return new PollSessionList({ ...options, selectionStateIdentifier: 'classSession' })
  }

  protected override createDetail(options: object) {
    return new PollSessionDetail(options)
  }
}

class PollSessionList extends DeliveredList<PollSession> {
  protected override get kind() {
    return { icon: 'poll k-poll', empty: this.lang.class.poll.empty }
  }

  /**
   * Only the first sort entry is passed on. With a second entry in the request, the sessions are
   * still asked for by the first alone.
   */
  override async fetchListData({ data }: ReadRequest): Promise<ListReply> {
    return { data: (await ClassService.getSessions(this.classId, data.sort?.[0])).sessionTrackers }
  }

  /**
   * The fallback label keeps a session without lesson names from becoming a row with no title.
   */
  protected override describe(session: PollSession): RowLook {
    return {
      title: nameLessons(session) || this.lang.class.poll.emptyLessonLabel,
      meta: DateFormatter.format(session.startDate, 'DAY_AND_HOUR'),
    }
  }
}

class PollSessionDetail extends DetailPanel<PollSession> {
  /**
   * Without a row there is nothing to show, so SessionFacts can count on having a session.
   */
  override _panelContent(): ReactNode {
    return this.row && <SessionFacts session={this.row} />
  }

  protected override titleOf({ startDate }: PollSession): string {
    return DateFormatter.format(startDate, 'DAY_AND_HOUR')
  }

  /**
   * The permission check for REMOVE is handed over uncalled, to be asked by whoever uses the
   * action set. REVIEW sets no such condition.
   */
  protected override actionsFor(session: PollSession): ActionSet {
    const { poll, details } = this.lang.class
    return {
      REVIEW: {
        actionText: poll.reviewPolls,
        actionIcon: 'button-primary results-bars',
        handler: () => AppRouter.navigate(`/pollHistoryViewer/${session.id}`),
      },
      REMOVE: {
        actionTooltip: details.actions.delete,
        actionIcon: 'trash-o',
        capable: mayManageClasses,
        handler: () => this.remove(session),
      },
    }
  }

  private async remove(session: PollSession): Promise<void> {
    const {
      deleteSessionConfirmationTitle: title,
      deleteSessionConfirmationMsg: msg,
      deleteErrorMessage,
    } = this.lang.class.poll
    const question = { title, msg, yesText: this.lang.class.details.actions.delete, errorText: deleteErrorMessage }
    // The service call is wrapped in a function so that it does not start before the question is
    // answered. A falsy outcome leaves the session unannounced.
    if (await deleteAfterQuestion(question, () => ClassService.deletePolls(session.id))) this.announceDeletion(session)
  }
}

function SessionFacts({ session }: { session: PollSession }) {
  // The count is loaded under the session's id, which ties the answer to that session. The lesson
  // names need no request, but they appear together with the count, inside Awaited.
  const count = useLoaded(session.id, () => new PollLookups().getPollCountForSession(session.id))
  const { pollCount, lessons } = lang.class.poll
  return (
    <Awaited answer={count}>
      {(polls) => (
        <Facts
          facts={[
            [pollCount, polls],
            [lessons, nameLessons(session)],
          ]}
        />
      )}
    </Awaited>
  )
}
