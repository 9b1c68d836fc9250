/*
 * Shows one delivered assessment: its dates, who takes it, a bar of results and its contents, with
 * the actions that fit its state. The row comes from the list, while the description and questions
 * are loaded separately by its token. Renaming and deleting end in an announcement, by which the
 * surrounding tab brings its list up to date.
 */
import type { ReactNode } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { joinMeta } from '#foundation/locale/joinMeta.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { download } from '#foundation/rest/download.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import type { AssessmentStatus } from '#tenant-server/contract/classes.ts'
import type { ActionSet } from '#ui-kit/legacy/layouts/FormActionMenu.tsx'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import { type AssessmentOverview, DeliveredAssessmentService } from '../../services/DeliveredAssessmentService.ts'
import { Awaited, DetailSection, Facts } from '../../shell/blocks.tsx'
import { mayManageClasses } from '../../shell/classRules.ts'
import { DetailPanel } from '../../shell/DetailPanel.ts'
import { deleteAfterQuestion } from '../../shell/deleteAfterQuestion.ts'
import { describeAssessment } from '../../status/describeStatus.ts'
import { ResultsBar } from '../../status/ResultsBar.tsx'
import { goBackToAssessment } from '../goBackToAssessment.ts'
import { RenameDeliveredAssessmentPanel } from './RenameDeliveredAssessmentPanel.tsx'

/** Its id is its token. */
export type AssessmentRow = AssessmentStatus & { id: string }

export class DeliveredAssessmentDetail extends DetailPanel<AssessmentRow> {
  override _panelContent(): ReactNode {
    const { row } = this
    // Nothing is selected, so there is nothing to describe or load.
    if (!row) return null
    // One call gives the label of the date, the line about the students and the bar, so the three
    // agree on the assessment's state.
    const { deliveredDateLbl, takingAndDeliveredLbl, resultsBar } = describeAssessment(row)
    return (
      <div className="ov-stack">
        <Facts
          facts={[
            [deliveredDateLbl, DateFormatter.format(row.deliveredDate, 'DAY_AND_HOUR')],
            [this.lang.class.roster.label, takingAndDeliveredLbl],
          ]}
        />
        <ResultsBar bar={resultsBar} />
        <AssessmentContents token={row.id} />
      </div>
    )
  }

  protected override titleOf({ assessmentName }: AssessmentRow): string {
    return assessmentName
  }

  /**
   * The actions for this row. `capable` is a function, so the running state and the user's rights
   * are read when it is called and not when the set is built. Results and export set no condition.
   */
  protected override actionsFor(row: AssessmentRow): ActionSet {
    const texts = this.lang.class.deliveredAssessment
    return {
      RETURN: {
        actionText: this.lang.classSession.running.goBack,
        actionIcon: 'button-primary play',
        // Only a running assessment has a session to go back to. Its button is then the primary
        // one, and the results take that place as soon as it has ended.
        capable: () => row.isRunning,
        handler: () => goBackToAssessment(row.id),
      },
      RESULTS: {
        actionText: texts.viewResults,
        actionIcon: row.isRunning ? 'results-bars' : 'button-primary results-bars',
        // The row's id is the token, which is what the address of the results takes.
        handler: () => AppRouter.navigate(`/resultsviewer/${row.id}`),
      },
      EDIT: {
        actionText: texts.rename,
        actionIcon: 'pencil',
        capable: mayManageClasses,
        handler: () => this.rename(row),
      },
      EXPORT: {
        actionText: texts.export,
        actionIcon: 'download',
        handler: () => download(DeliveredAssessmentService.exportAssessment(row.id)),
      },
      DELETE: {
        actionText: texts.delete,
        actionIcon: 'trash-o',
        capable: mayManageClasses,
        handler: () => this.remove(row),
      },
    }
  }

  private rename(row: AssessmentRow): void {
    const panel = new RenameDeliveredAssessmentPanel({ item: row })
    // Bound before the panel opens, so that its answer can't be missed. The renamed item goes on
    // through `announceUpdate`, and this method itself changes no row.
    panel.bind(panel.EVENTS.ITEM_UPDATED, ({ item }: { item: AssessmentRow }) => this.announceUpdate(item))
    this.prompt(panel)
  }

  private async remove(row: AssessmentRow): Promise<void> {
    // `delete` is a reserved word and can't name a variable, so it is taken out as `yesText`.
    const { deleteTitle, deleteMsg, deleteRunning, delete: yesText, deleteError } = this.lang.class.deliveredAssessment
    // For a running assessment the warning about that comes first, followed by the usual message.
    const msg = row.isRunning ? `${deleteRunning} ${deleteMsg}` : deleteMsg
    const question = { title: deleteTitle, msg, name: row.assessmentName, yesText, errorText: deleteError }
    // The deletion is handed over as a function, so it can wait for the teacher's answer. The row
    // is announced as gone only if the result is truthy, and otherwise stays in the list.
    if (await deleteAfterQuestion(question, () => DeliveredAssessmentService.deleteAssessmentTracker(row.id)))
      this.announceDeletion(row)
  }
}

/** The description, and the sections that have questions. */
function AssessmentContents({ token }: { token: string }) {
  // The token is given as the key too, so that selecting another row asks for that row's contents.
  const answer = useLoaded(token, () => DeliveredAssessmentService.getAssessmentDetails(token))
  const texts = lang.class.deliveredAssessment
  // Sections or activities that are undefined count as empty, and a section without activities is
  // left out with its title. A description of nothing but spaces draws nothing. It is shown as
  // plain text, while the instructions of a question are HTML and go through `SanitizedHtml`.
  const renderContents = ({ description, assessmentSections = [] }: AssessmentOverview) => (
    <>
      {description?.trim() && (
        <DetailSection title={texts.description}>
          <div>{description}</div>
        </DetailSection>
      )}
      {assessmentSections.map(
        ({ id, title, activities = [] }) =>
          activities.length > 0 && (
            <DetailSection key={id} title={joinMeta(title, stringFormat(texts.questions, activities.length))}>
              <ol className="ov-class-steps">
                {activities.map((question) => (
                  <li key={question.id}>
                    <SanitizedHtml text={question.instructions} textFriendly />
                  </li>
                ))}
              </ol>
            </DetailSection>
          ),
      )}
    </>
  )
  // `Awaited` gets the function itself and not its result, because there is nothing to draw from
  // until the answer has come.
  return <Awaited answer={answer}>{renderContents}</Awaited>
}
