/*
 * Shows a student one of their assignments: when it is due, how it stands, the result, the
 * instructions and the resources. The panel draws OwnWork for the current row, which loads the
 * details by the row's id and loads them again when news about marks arrives. The result appears
 * only if the tracker shows scores, and from there the rubric opens in a modal window. Apart from
 * that, the panel follows the live session, because the look of its open button depends on it.
 */
import { reaction } from 'mobx'
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react'
import type { RubricScoringDetailsProps } from '#assignments/rubrics/scoring/RubricScoringDetails.tsx'
import { followNews } from '#foundation/collab/followNews.ts'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { joinMeta } from '#foundation/locale/joinMeta.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import type { StudentAssignment } from '#tenant-server/contract/assignments.ts'
import type { OwnAssignment } from '#tenant-server/contract/classes.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import type { ActionSet } from '#ui-kit/legacy/layouts/FormActionMenu.tsx'
import { ModalWindow, ModalWindowBody } from '#ui-kit/modals/ModalWindow.tsx'
import { ClassAssignmentService } from '../../services/ClassAssignmentService.ts'
import { Awaited, Facts } from '../../shell/blocks.tsx'
import { DetailPanel } from '../../shell/DetailPanel.ts'
import type { LiveSessions } from '../../shell/LiveSessions.ts'
import { describeDueDate } from '../../status/describeStatus.ts'
import { AssignmentResourceList, AssignmentText, formatScore } from './assignmentParts.tsx'
import { labelOfStatus } from './responseStatus.ts'

/**
 * Kept outside the components so that it is the same function on each render. The import runs when
 * it is called, so the rubric code need not come with this module.
 */
const loadRubric = () => import('#assignments/rubrics/scoring/RubricScoringDetails.tsx')

export class StudentAssignmentDetail extends DetailPanel<OwnAssignment> {
  /** Those that the page's header lets the student join. */
  declare live?: LiveSessions

  /**
   * The reaction runs its effect when sessionIsActive changes, not on setup. Showing the same row
   * again lets the button follow, since actionsFor reads that flag. The disposer goes to
   * untilDestroyed, so that the reaction does not outlive the panel.
   */
  override afterRender(): void {
    super.afterRender()
    this.untilDestroyed(
      reaction(
        () => this.live?.sessionIsActive,
        () => this.show(this.row),
      ),
    )
  }

  override _panelContent(): ReactNode {
    return this.row && <OwnWork row={this.row} />
  }

  protected override titleOf({ title }: OwnAssignment): string {
    return title
  }

  protected override actionsFor({ id }: OwnAssignment): ActionSet {
    const handler = () => AppRouter.navigate(`/myresponse/${id}`)
    // While the class is live, joining it is the next step.
    const actionIcon = this.live?.sessionIsActive ? 'edit' : 'button-primary edit'
    return { OPEN: { actionText: this.lang.class.assignments.open, actionIcon, handler } }
  }
}

function OwnWork({ row }: { row: OwnAssignment }) {
  const answer = useLoaded(row.id, () => ClassAssignmentService.getStudentAssignmentDetail(row.id))
  // News without an id may concern this assignment, so it reloads as well. An id is compared with
  // that of the loaded tracker, not with the row's. Until the first answer is there, answer.value
  // is undefined and no id matches.
  const handleNews = useEffectEvent((id?: string) => {
    if (!id || id === answer.value?.assignmentTracker.id) answer.reload()
  })
  // Subscribes once per mount, and what followNews returns is React's cleanup. The effect event
  // sees the answer of the latest render; a plain closure with these empty dependencies would keep
  // the first one.
  useEffect(() => followNews('marks', (id) => handleNews(id)), [])
  return (
    <div className="ov-stack">
      <p>{joinMeta(describeDueDate(row), labelOfStatus(row))}</p>
      <Awaited answer={answer}>
        {(response) => (
          <>
            {response.assignmentTracker.showScores && <Result {...response} />}
            <AssignmentText
              title={lang.class.assignments.instructions}
              text={response.assignmentTracker.instructions}
            />
            <AssignmentResourceList resources={response.assignmentTracker.resources} />
          </>
        )}
      </Awaited>
    </div>
  )
}

function Result({ totalScore, notes, rubric, rubricTracker, assignmentTracker }: StudentAssignment) {
  const [showsRubric, setShowsRubric] = useState(false)
  const texts = lang.class.assignments
  // Both parts are needed for the preview. If either is missing there is no button, and the button
  // is the one place that sets showsRubric to true.
  const hasRubric = Boolean(rubric && rubricTracker)
  return (
    <>
      <Facts facts={[[texts.yourScore, formatScore(totalScore, assignmentTracker.score)]]} />
      <AssignmentText title={texts.notes} text={notes} />
      {hasRubric && <Button icon="p-icon-table" text={texts.showRubric} action={() => setShowsRubric(true)} />}
      {showsRubric && (
        <StudentRubricPreview
          rubric={rubric}
          rubricGrading={rubricTracker}
          studentView
          totalPoints={totalScore ?? -1}
          onClose={() => setShowsRubric(false)}
        />
      )}
    </>
  )
}

/**
 * onClose is taken out for the window, and the remaining props go to the loaded rubric view as
 * they are.
 */
function StudentRubricPreview({ onClose, ...props }: RubricScoringDetailsProps & { onClose: () => void }) {
  return (
    <ModalWindow title={lang.class.assignments.yourScore} wrapperCls="rubric student-graded" onClose={onClose}>
      <ModalWindowBody>
        <Bundle load={loadRubric} props={props} />
      </ModalWindowBody>
    </ModalWindow>
  )
}
