/*
 * Turns the results of an assessment into groups of similar strength and saves them through the
 * grouping service. The results are matched with the current class list, those present are ranked
 * from strongest to weakest, and the ranking is cut into two or three consecutive groups. The
 * caller gets the new id with all matched students, the absent ones included.
 */
import { StudentGroupingService } from '#classes/class-page/services/StudentGroupingService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import type { AssessmentResultSnapshot, StudentResult } from '#tenant-server/contract/assessmentEngine.ts'
import type { StudentRecord } from '#tenant-server/contract/classes.ts'

/**
 * Saves a grouping of the class, cut by total score. In no group are guests, who has left the class since, and who was
 * absent: nothing is known of how they do.
 */
export async function createGrouping({ title, sectionId = '', studentResults }: AssessmentResultSnapshot) {
  const texts = lang.assessment.resultsViewer.grouping
  const listed = (await StudentGroupingService.getStudentAndGrouping(sectionId)).students
  // The empty array lets `flatMap` drop a result whose student isn't listed.
  const toStudent = (result: StudentResult): StudentRecord | [] => listed.find(({ id }) => id === result.id) ?? []
  const students = studentResults.flatMap(toStudent)
  const present = studentResults.filter(({ hasStarted }) => hasStarted)
  // Sorting comes first because the student records have no score. Equal scores keep the order of
  // the results.
  const ranked = present.toSorted((a, b) => strengthOf(b) - strengthOf(a)).flatMap(toStudent)
  const count = students.length >= 3 ? 3 : 2
  const studentGroups = Array.from({ length: count }, (_, index) => {
    const name = stringFormat(texts.groupName, index + 1)
    // Sizes differ by one at most, and the stronger groups are never the smaller ones: 7 students
    // in 3 groups give places 0 to 2, 3 to 4 and 5 to 6.
    const members = ranked.filter((_, place) => Math.floor((place * count) / ranked.length) === index)
    return { id: '', name, description: name, students: members }
  })
  const now = schoolNow()
  const name = `${title.slice(0, 200)} ${DateFormatter.format(now, 'SHORT_DATE')} ${DateFormatter.format(now, 'HOUR')}`
  const { id } = await StudentGroupingService.saveGrouping({
    name,
    description: texts.description,
    sectionId,
    studentGroups,
  })
  return { groupingId: id, students }
}

/** Without points, the right answers count. */
function strengthOf({ totalScore, responses }: StudentResult): number {
  return totalScore ?? responses.filter(({ responseStatus }) => responseStatus === 'CORRECT').length
}
