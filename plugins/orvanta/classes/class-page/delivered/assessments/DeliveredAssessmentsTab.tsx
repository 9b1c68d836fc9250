/*
 * Shows the assessments delivered to a class as a list that loads 30 rows at a time, beside a
 * detail panel for the chosen one. The tab creates both parts from the options it is handed. The
 * list asks ClassService for rows of its class and turns each one into a title, a line with the
 * delivery date, and tags.
 */
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import type { ListReply, ReadRequest } from '#ui-kit/legacy/lists/ListSource.ts'
import { PAGING } from '#ui-kit/legacy/lists/paging.ts'
import { ClassService } from '../../services/ClassService.ts'
import { DeliveredList, type RowLook } from '../DeliveredList.tsx'
import { DeliveredTab } from '../DeliveredTab.ts'
import { type AssessmentRow, DeliveredAssessmentDetail } from './DeliveredAssessmentDetail.tsx'

/** The assessments that were delivered to a class. */
export class DeliveredAssessmentsTab extends DeliveredTab<AssessmentRow> {
  protected override createList(options: object) {
    return new ClassAssessmentList({
      ...options,
      selectionStateIdentifier: 'classAssessment',
      pagination: { type: PAGING.SCROLL, pageSize: 30 },
    })
  }

  protected override createDetail(options: object) {
    return new DeliveredAssessmentDetail(options)
  }
}

class ClassAssessmentList extends DeliveredList<AssessmentRow> {
  protected override get kind() {
    return { icon: 'resource-icon-assessment k-assessment', empty: this.lang.class.assessments.empty }
  }

  override async fetchListData({ data: options }: ReadRequest): Promise<ListReply> {
    const { data, totalElements } = await ClassService.getClassAssessments(this.classId, '', options)
    // The token is written after the spread, so it replaces an id that the item may bring along. A
    // reply without assessments leaves data undefined, not an empty array.
    return { data: data.assessments?.map((item) => ({ ...item, id: item.assessmentToken })), totalElements }
  }

  /**
   * A condition that fails leaves false in place of its tag: with isRunning false and standAlone
   * true, tags is [false, false].
   */
  protected override describe({ assessmentName, deliveredDate, standAlone, isRunning }: AssessmentRow): RowLook {
    const { deliveredLbl, withLesson } = this.lang.class.assessments
    return {
      title: assessmentName,
      meta: `${deliveredLbl} ${DateFormatter.format(deliveredDate, 'DAY_AND_HOUR')}`,
      tags: [isRunning && [this.lang.classSession.running.tag, 'success'], !standAlone && [withLesson, 'lead']],
    }
  }
}
