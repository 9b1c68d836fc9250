/*
 * Lists the assignments of a class and opens the detail that fits the viewer's permissions. The
 * tab works out the role, passes it to the list as isOwn, and creates the teacher's or the
 * student's panel. In the list that flag chooses the service to read from, and with the shape of
 * the row it chooses between a student's own progress and the counts of a tracker.
 */
import { joinMeta } from '#foundation/locale/joinMeta.ts'
import { shownNow } from '#foundation/utils/schoolClock.ts'
import type { AssignmentStatus, OwnAssignment } from '#tenant-server/contract/classes.ts'
import type { ListReply, ReadRequest } from '#ui-kit/legacy/lists/ListSource.ts'
import { PAGING } from '#ui-kit/legacy/lists/paging.ts'
import { ClassService } from '../../services/ClassService.ts'
import { StudentService } from '../../services/StudentService.ts'
import { describeAssignment, describeDueDate, isOverdue } from '../../status/describeStatus.ts'
import { DeliveredList, type RowLook } from '../DeliveredList.tsx'
import { DeliveredTab } from '../DeliveredTab.ts'
import { formatScore } from './assignmentParts.tsx'
import { isTurnedIn, labelOfStatus, toneOfStatus } from './responseStatus.ts'
import { StudentAssignmentDetail } from './StudentAssignmentDetail.tsx'
import { TeacherAssignmentDetail } from './TeacherAssignmentDetail.tsx'

type Row = AssignmentStatus | OwnAssignment

/** The assignments of a class: for a teacher how they stand, for a student their own. */
export class ClassAssignmentsTab extends DeliveredTab<Row> {
  private get isTeacher(): boolean {
    return this.hasPermission('TEACHER_ASSIGNMENT_ACCESS')
  }

  /**
   * Teacher access wins: whoever holds both permissions counts as a teacher, so the two getters
   * are not true together.
   */
  private get isStudent(): boolean {
    return !this.isTeacher && this.hasPermission('STUDENT_ASSIGNMENT_ACCESS')
  }

  protected override createList(options: object) {
    const pagination = { type: PAGING.SCROLL, pageSize: 30 }
    return new ClassAssignmentList({
      ...options,
      selectionStateIdentifier: 'class-assignment',
      pagination,
      isOwn: this.isStudent,
    })
  }

  /**
   * A viewer with neither permission gets no detail. The live sessions go to the student's panel
   * alone, and are undefined while there is no header.
   */
  protected override createDetail(options: object) {
    if (this.isTeacher) return new TeacherAssignmentDetail(options)
    return this.isStudent ? new StudentAssignmentDetail({ ...options, live: this.header?.live }) : undefined
  }
}

class ClassAssignmentList extends DeliveredList<Row> {
  /** The school knows by the sign-in whose. */
  declare isOwn?: boolean

  protected override get kind() {
    // The hint is split off from the other texts for an empty list, because it is put back as the
    // description for teachers only.
    const { hint, ...empty } = this.lang.class.assignments.empty
    const isTeacher = this.hasPermission('TEACHER_ASSIGNMENT_ACCESS')
    return { icon: 'edit k-poll', empty: isTeacher ? { ...empty, description: hint } : empty }
  }

  protected override get sortField(): undefined {
    return undefined
  }

  override fetchListData({ data }: ReadRequest): Promise<ListReply> {
    if (!this.isOwn) return ClassService.getClassAssignments(this.classId, data)
    // The list counts its pages from 1 and this request from 0, so page 1 is asked for as
    // pageNumber 0.
    return StudentService.getStudentAssignmentsBySection({
      sectionId: this.classId,
      pageNumber: data.page - 1,
      pageSize: data.pageSize,
    })
  }

  protected override describe(row: Row): RowLook {
    const texts = this.lang.class.assignments
    const [title, due, now] = [row.title, describeDueDate(row), shownNow()]
    // Both tests must hold. The status key narrows the union to the student's kind of row, and
    // whatever fails here is read as a tracker below.
    if ('status' in row && this.isOwn) {
      const isDone = isTurnedIn(row.status)
      // Work that was given back is not called missing, even past its due date. In the tags,
      // closed goes before overdue, and work that is turned in shows neither.
      const isMissing = !row.isGivenBack && isOverdue(row, now)
      return {
        title,
        meta: due,
        tags: [
          !isDone && (row.isClosed ? [texts.closed] : isMissing && [texts.overdue, 'danger']),
          [row.score ? formatScore(row.score.given, row.score.most) : labelOfStatus(row), toneOfStatus(row)],
        ],
      }
    }
    const tracker = row as AssignmentStatus
    const { countLabel, scoring, overdue } = describeAssignment(tracker, now)
    // The scoring text is dropped from the meta line once a scorable tracker has 0 submissions
    // left to score. With 1 left it stays.
    const isAllScored = tracker.scorable && tracker.submittedNotScoredCount === 0
    return {
      title,
      meta: joinMeta(due, countLabel, !isAllScored && scoring),
      tags: [tracker.isClosed ? [texts.closed] : overdue && [texts.overdue, 'danger']],
    }
  }
}
