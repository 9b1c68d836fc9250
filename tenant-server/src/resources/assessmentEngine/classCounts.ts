import type { QuestionResult } from '../../../contract/assessmentEngine.ts'
import type { Store } from '../../store/Store.ts'
import { findDelivery, selectDeliveries } from './records.ts'
import { isWrong, listStudentResults } from './results.ts'

/** What was delivered to these classes. A live delivery that never reached a session has nothing to show. */
export function listClassDeliveries({ db }: { db: Store }, classIds: readonly string[]) {
  const where = "class_id IN (SELECT value FROM json_each(?)) AND (kind = 'SELF_PACED' OR session_token IS NOT NULL)"
  return selectDeliveries(db, where, JSON.stringify(classIds)).map(
    ({ token, title, classId, deliveredAt, lessonId }) => ({
      assessmentToken: token,
      assessmentName: title,
      sectionId: classId!,
      deliveredDate: deliveredAt,
      standAlone: lessonId === null,
    }),
  )
}

/** The parts of a results bar, for all students or for one. Opinions are neither right nor wrong, and no part of it. */
export function countResponses({ db }: { db: Store }, assessmentToken: string, studentId?: string) {
  const delivery = findDelivery(db, assessmentToken)
  const students = (delivery ? listStudentResults(db, delivery) : []).filter(({ id }) => id === (studentId ?? id))
  const responses = students.flatMap((student) => student.responses)
  const count = (fits: (response: QuestionResult) => boolean) => responses.filter(fits).length
  const parts = {
    numCorrect: count(({ responseStatus }) => responseStatus === 'CORRECT'),
    numIncorrect: count(({ responseStatus }) => isWrong(responseStatus)),
    numToBeManuallyScored: count(({ scoreStatus }) => scoreStatus === 'SCORABLE'),
    numSkippedOrNotAnswered: count(({ responseStatus }) => ['SKIPPED', 'NOT_ATTEMPTED'].includes(responseStatus)),
  }
  return {
    ...parts,
    numCorrectWithRetries: count(({ responseStatus, retryCount }) => responseStatus === 'CORRECT' && retryCount > 0),
    numTotalQuestions: Object.values(parts).reduce((total, part) => total + part),
    numStudentsStartedAssessment: students.filter(({ hasStarted }) => hasStarted).length,
    numStudentsDeliveredAssessment: students.length,
  }
}
