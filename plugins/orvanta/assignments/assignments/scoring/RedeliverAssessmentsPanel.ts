/*
 * Turns a student's assessments into a list with tick boxes, in which each row carries the
 * tracker's id.
 */
import type { AssessmentTrackerInfo } from '#tenant-server/contract/assignments.ts'
import { TickListPanel } from '../TickListPanel.tsx'

/** Asks which of a student's assessments begin anew. The ticked `ids` are their tokens. */
export class RedeliverAssessmentsPanel extends TickListPanel {
  override init({ assessments }: { assessments: AssessmentTrackerInfo[] }): void {
    const texts = this.lang.assignment.scoring
    // Puts assessments without a section before those with one. The sort is stable and works on a
    // copy: with sections [s1, none, s2, none] the rows come as second, fourth, first, third.
    const rows = assessments
      .toSorted((one, other) => Number(Boolean(one.assessmentSectionId)) - Number(Boolean(other.assessmentSectionId)))
      .map(({ assessmentTrackerId: id, name }) => ({ id, name, icon: 'p-icon-resource-icon-assessment k-assessment' }))
    super.init({
      title: texts.assessmentRedeliverTitle,
      hint: texts.assessmentRedeliverHint,
      doneText: texts.assessmentRedeliverDoneLabel,
      cancelText: texts.assessmentRedeliverCancelLabel,
      sections: [{ rows }],
    })
  }
}
