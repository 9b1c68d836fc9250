import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import type { AssessmentStatus, AssignmentStatus, PollSession } from '#tenant-server/contract/classes.ts'
import { formatResultsBar } from './formatResultsBar.ts'

/** What a row says of a delivered assessment. */
export function describeAssessment(item: AssessmentStatus) {
  const texts = lang.class.teacher.dashboard.assessmentStatusList
  const { numStudentsStartedAssessment: started, numStudentsDeliveredAssessment: delivered } = item
  const { numToBeManuallyScored: waiting } = item
  return {
    takingAndDeliveredLbl: delivered ? stringFormat(texts.takingAndDeliveredLbl, started, delivered) : undefined,
    deliveredDateLbl: texts.deliveredDateLbl,
    deliveredDateReadable: DateFormatter.format(item.deliveredDate, 'SHORT_DATE'),
    responsesToScore: `${waiting} ${texts.responsesLbl}`,
    resultsBar: formatResultsBar({
      correct: item.numCorrect,
      correctWithRetries: item.numCorrectWithRetries ?? 0,
      partlyCorrect: item.numPartlyCorrect,
      toBeManuallyScored: waiting,
      incorrect: item.numIncorrect,
      notAnsweredOrUnscorable: item.numSkippedOrNotAnswered,
      total: item.numTotalQuestions,
    }),
  }
}

/** What a row says of a delivered assignment. Once its date has passed, what is in progress counts as not turned in. */
export function describeAssignment(item: AssignmentStatus, now: number) {
  const { assignmentStatusList: texts, assessmentStatusList } = lang.class.teacher.dashboard
  const { groupsAssignedLbl, studentsAssignedLbl, tabs } = lang.class.assignments
  const { submittedNotScoredCount: waiting, inProgressCount, notStartedCount } = item
  const isPast = isOverdue(item, now)
  const openCount = notStartedCount + inProgressCount
  const cell = (textClass: string, count: number, textLbl: string) => ({ textClass, count, textLbl })
  return {
    // Nobody has to be reminded of what all have turned in.
    overdue: isPast && openCount > 0,
    cells: [
      cell('scored', item.submittedScoredCount, item.scorable ? texts.submitted : tabs.grades.filters.turnedIn),
      cell('to-score', waiting, texts.toScore),
      isPast
        ? cell('in-progress inactive', 0, texts.inProgress)
        : cell('in-progress', inProgressCount, texts.inProgress),
      isPast
        ? cell('not-turned-in', openCount, texts.notTurnedIn)
        : cell('not-started', notStartedCount, texts.notStarted),
    ],
    countLabel: item.groupAssignment
      ? stringFormat(groupsAssignedLbl, item.groupsCount)
      : stringFormat(studentsAssignedLbl, item.studentsCount),
    scoring: item.scorable ? `${waiting} ${assessmentStatusList.responsesLbl}` : texts.unscored,
  }
}

export const isOverdue = ({ dueDate }: { dueDate?: number | null }, now: number) => Boolean(dueDate && now > dueDate)

/** With the hour: whoever reads only the day may turn it in too late. */
export function describeDueDate({ dueDate }: { dueDate?: number | null }, isRelative = false): string {
  const { due, noDueDate } = lang.class.assignments
  if (!dueDate) return noDueDate
  return stringFormat(due, isRelative ? DateFormatter.format(dueDate, 'FROM_NOW') : dayjs(dueDate).format('lll'))
}

/** A colleague's lesson and the teacher's own copy of it have one name. */
export function nameLessons({ lessons = [] }: PollSession): string {
  return [...new Set(lessons.map(({ name }) => name))].join(lang.class.poll.lessonSeparator)
}
