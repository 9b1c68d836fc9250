/*
 * Shows a teacher one assignment of a class, with a tab for its details and one for the grades,
 * and actions to score, delete and export it. TrackerTabs loads one answer for the row, and both
 * tabs draw from it. The due date and the status cells come from the row itself, so they can be
 * drawn before that answer arrives. Grades then narrows the loaded responses by the filter chosen,
 * without asking the server again.
 */
import { type ReactNode, useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { joinMeta } from '#foundation/locale/joinMeta.ts'
import { lang } from '#foundation/locale/lang.ts'
import { download } from '#foundation/rest/download.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { shownNow } from '#foundation/utils/schoolClock.ts'
import type { ResponseRow } from '#tenant-server/contract/assignments.ts'
import type { AssignmentStatus } from '#tenant-server/contract/classes.ts'
import { CutName } from '#ui-kit/elements/CutName.tsx'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { type TabDescription, Tabs } from '#ui-kit/elements/tabs/Tabs.tsx'
import type { ActionSet } from '#ui-kit/legacy/layouts/FormActionMenu.tsx'
import { ClassAssignmentService } from '../../services/ClassAssignmentService.ts'
import { Awaited } from '../../shell/blocks.tsx'
import { DetailPanel } from '../../shell/DetailPanel.ts'
import { deleteAfterQuestion } from '../../shell/deleteAfterQuestion.ts'
import { describeAssignment, describeDueDate } from '../../status/describeStatus.ts'
import { StatusCells } from '../../status/statusLists.tsx'
import { AssignmentResourceList, AssignmentText, describeMembers, formatScore } from './assignmentParts.tsx'
import { GRADE_FILTERS, labelOfStatus } from './responseStatus.ts'

/**
 * Tied to the keys of GRADE_FILTERS. A filter added there also turns up in the dropdown, and needs
 * a text under the same key.
 */
type Filter = keyof typeof GRADE_FILTERS

export class TeacherAssignmentDetail extends DetailPanel<AssignmentStatus> {
  override _panelContent(): ReactNode {
    return this.row && <TrackerTabs row={this.row} />
  }

  protected override titleOf({ title }: AssignmentStatus): string {
    return title
  }

  /**
   * The handlers close over the row passed in, so they act on that assignment even if the panel
   * has moved on to another.
   */
  protected override actionsFor(row: AssignmentStatus): ActionSet {
    const texts = this.lang.class.assignments
    return {
      SCORE: {
        actionText: texts.score,
        actionIcon: 'button-primary check',
        handler: () => AppRouter.navigate(`/score-assignment/${row.id}`),
      },
      DELETE: { actionTooltip: texts.delete, actionIcon: 'trash-o', handler: () => this.remove(row) },
      EXPORT: {
        actionText: texts.export,
        actionIcon: 'download',
        handler: () => download(ClassAssignmentService.getExportAssignmentURL(row.id)),
      },
    }
  }

  /**
   * The service call is handed over as a function, so deleteAfterQuestion decides when it runs, if
   * at all. The deletion is announced only when that resolves to a truthy value; otherwise the row
   * stays as it is.
   */
  private async remove(row: AssignmentStatus): Promise<void> {
    const { deleteTitle, deleteMsg, delete: yesText, deleteError } = this.lang.class.assignments
    const question = { title: deleteTitle, msg: deleteMsg, name: row.title, yesText, errorText: deleteError }
    if (await deleteAfterQuestion(question, () => ClassAssignmentService.deleteAssignmentTracker(row.id)))
      this.announceDeletion(row)
  }
}

function TrackerTabs({ row }: { row: AssignmentStatus }) {
  // Loaded here, above the tabs, so that details and grades share one request. The row's id is
  // passed along as the key of what is loaded.
  const answer = useLoaded(row.id, () => ClassAssignmentService.getAssignmentGrades(row.id))
  const texts = lang.class.assignments
  return (
    <Tabs>
      <Tab title={texts.tabs.details}>
        <p>{describeDueDate(row)}</p>
        <StatusCells cells={describeAssignment(row, shownNow()).cells} />
        <Awaited answer={answer}>
          {({ description, instructions, resources }) => (
            <>
              <AssignmentText title={texts.description} text={description} />
              <AssignmentText title={texts.instructions} text={instructions} />
              <AssignmentResourceList resources={resources} />
            </>
          )}
        </Awaited>
      </Tab>
      <Tab title={texts.tabs.grades.title}>
        <Awaited answer={answer}>{({ responses, score }) => <Grades responses={responses} most={score} />}</Awaited>
      </Tab>
    </Tabs>
  )
}

/**
 * While hidden this gives false, which React draws as nothing. Its children are then unmounted and
 * lose their state: the filter in Grades starts at "all" again when the tab comes back.
 */
function Tab({ hidden, children }: TabDescription & { children: ReactNode }) {
  return !hidden && <div className="ov-stack">{children}</div>
}

/**
 * The highest score may be missing. Scores are then shown as bare numbers, without the "of" part.
 */
function Grades({ responses, most }: { responses: ResponseRow[]; most?: number }) {
  const [filter, setFilter] = useState<Filter>('all')
  const { filterLabel, filters, empty } = lang.class.assignments.tabs.grades
  // Object.keys is typed as string[], hence the cast. The choices come in the order in which the
  // filters are declared, from "all" to "notTurnedIn".
  const choices = (Object.keys(GRADE_FILTERS) as Filter[]).map((id) => ({ id, name: filters[id] }))
  // Each filter is a test on the status alone. With "notTurnedIn" a response that is OPENED stays
  // and one that is COMPLETED goes. If nothing is left, the empty note is shown, also when there
  // were no responses to begin with.
  const shown = responses.filter(({ status }) => GRADE_FILTERS[filter](status))
  return (
    <>
      <Field label={filterLabel}>
        {(control) => (
          <DropdownList
            {...control}
            data={choices}
            textField="name"
            valueField="id"
            value={filter}
            onChange={(choice) => setFilter((choice as { id: Filter }).id)}
          />
        )}
      </Field>
      {shown.length === 0 && <p className="ov-class-note">{empty}</p>}
      {shown.map((row) => (
        <p key={row.id} className="ov-class-line">
          <span className="ov-class-row">
            <CutName name={row.name} />
            <small>{joinMeta(labelOfStatus(row), describeMembers(row, most))}</small>
          </span>
          {row.late && <span className="ov-tag danger">{lang.assignment.scoring.late}</span>}
          <b className="ov-num">{formatScore(row.totalScore, most)}</b>
        </p>
      ))}
    </>
  )
}
