/*
 * Lists the lessons that were presented to a class and creates the detail panel for the chosen
 * one. The tab makes both parts, and the list reads the lessons of its class through ClassService.
 * Each row shows the name, the start of its session, and tags for an assessment and for a lesson
 * that is deleted.
 */
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import type { DeliveredLesson } from '#tenant-server/contract/classes.ts'
import type { ListReply, ReadRequest } from '#ui-kit/legacy/lists/ListSource.ts'
import { ClassService } from '../../services/ClassService.ts'
import { DeliveredList, type RowLook } from '../DeliveredList.tsx'
import { DeliveredTab } from '../DeliveredTab.ts'
import { DeliveredLessonDetail } from './DeliveredLessonDetail.tsx'

/** The lessons that were presented to a class. */
export class DeliveredLessonsTab extends DeliveredTab<DeliveredLesson> {
  protected override createList(options: object) {
    return new DeliveredLessonList({ ...options, selectionStateIdentifier: 'classDeliveredLesson' })
  }

  protected override createDetail(options: object) {
    return new DeliveredLessonDetail(options)
  }
}

class DeliveredLessonList extends DeliveredList<DeliveredLesson> {
  protected override get kind() {
    return { icon: 'resource-icon-lesson k-lesson', empty: this.lang.class.deliveredLesson.empty }
  }

  override async fetchListData({ data }: ReadRequest): Promise<ListReply> {
    // Just the first sort entry is passed on, or undefined if there is none. The page is not sent
    // and no total is returned, so the reply stands for the whole list.
    return { data: await ClassService.getDeliveredLessons(this.classId, data.sort?.[0]) }
  }

  protected override describe({ name, sessionTracker, hasAssessment, isDeleted }: DeliveredLesson): RowLook {
    const texts = this.lang.class.deliveredLesson
    // A lesson without a session or start date gets an empty line, so no missing date reaches the
    // formatter.
    const meta = sessionTracker?.startDate ? DateFormatter.format(sessionTracker.startDate, 'DAY_AND_HOUR') : ''
    return { title: name, meta, tags: [hasAssessment && [texts.hasAssessment, 'info'], isDeleted && [texts.deleted]] }
  }
}
