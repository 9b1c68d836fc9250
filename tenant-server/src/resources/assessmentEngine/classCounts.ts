/*
 * Turns stored deliveries into what a class or results view shows: lists of deliveries, the
 * questions of one by section, and the counts of its results bar. Both listing functions hand a
 * piece of SQL and its one value to the same query, which adds the conditions they share. The
 * counts are taken for each student as the results are read, then summed over the students.
 */
import type { QuestionResult, StudentResult } from '../../../contract/assessmentEngine.ts'
import type { DeliveredAssessment } from '../../../contract/classes.ts'
import type { Store } from '../../store/Store.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { type Delivery, findDelivery, listQuestions, selectDeliveries } from './records.ts'
import { listResultQuestions, readStudentResults } from './results.ts'
import { isJudged } from './route.ts'

interface Asking {
  db: Store
  now: number
}

/** What these classes have got so far. */
export function listClassDeliveries(asking: Asking, classIds: readonly string[]) {
  // The ids travel as one JSON array, so a single placeholder serves however many classes there
  // are, and an empty list matches nothing.
  return listDelivered(asking, 'class_id IN (SELECT value FROM json_each(?))', JSON.stringify(classIds))
}

/** What a teacher has given without a class. */
export function listOpenDeliveries(asking: Asking, ownerId: string) {
  return listDelivered(asking, 'class_id IS NULL AND owner_id = ?', ownerId)
}

/** A live delivery that never reached a session has nothing to show. */
function listDelivered({ db, now }: Asking, whose: string, id: string): DeliveredAssessment[] {
  // The condition in whose goes into the SQL as it stands, so it must be fixed text with exactly
  // one placeholder, which id fills before now fills the next. Deliveries dated later than now
  // stay out.
  const where = `${whose} AND delivered_at <= ? AND (kind = 'SELF_PACED' OR session_token IS NOT NULL)`
  return selectDeliveries(db, where, id, now).map(({ token, title, classId, deliveredAt, lessonId, kind, status }) => ({
    assessmentToken: token,
    assessmentName: title,
    sectionId: classId ?? undefined,
    deliveredDate: deliveredAt,
    standAlone: lessonId === null,
    isRunning: kind === 'LIVE' && status !== 'ENDED',
  }))
}

/** What was asked, section by section. The description is the assessment's own, for as long as that exists. */
export function toContents({ db }: { db: Store }, { token, assessmentId, outline }: Delivery) {
  // Each section cuts its share off the front of this list, so the questions must come in section
  // order: with counts of 2 and 3, the first section takes questions 1 and 2, the second 3 to 5.
  const questions = listQuestions(db, token).map(({ id, instructions }) => ({ id, instructions }))
  return {
    description: findEntry(db, assessmentId)?.properties.description,
    assessmentSections: outline.sections.map(({ id, title, questionCount }) => ({
      id,
      title,
      activities: questions.splice(0, questionCount),
    })),
  }
}

/**
 * The parts of a results bar, for all students or for one. Opinions are neither right nor wrong, and no part of it,
 * whether given or not.
 */
export async function countResponses({ db }: { db: Store }, assessmentToken: string, studentId?: string) {
  const delivery = findDelivery(db, assessmentToken)
  const questions = delivery ? listResultQuestions(db, delivery) : []
  // A question worth no points still counts if it is judged.
  const counted = new Set(questions.filter((one) => one.maxScore > 0 || isJudged(one)).map(({ id }) => id))
  const countOne = ({ responses, hasStarted }: StudentResult) => {
    const judged = responses.filter(({ questionId }) => counted.has(questionId))
    const count = (fits: (response: QuestionResult) => boolean) => judged.filter(fits).length
    return {
      numCorrect: count(({ responseStatus }) => responseStatus === 'CORRECT'),
      numPartlyCorrect: count(({ responseStatus }) => responseStatus === 'PARTIALLY_CORRECT'),
      numIncorrect: count(({ responseStatus }) => responseStatus === 'INCORRECT'),
      numToBeManuallyScored: count(({ scoreStatus }) => scoreStatus === 'SCORABLE'),
      numSkippedOrNotAnswered: count(({ responseStatus }) => ['SKIPPED', 'NOT_ATTEMPTED'].includes(responseStatus)),
      numCorrectWithRetries: count(({ responseStatus, retryCount }) => responseStatus === 'CORRECT' && retryCount > 0),
      numStudentsStartedAssessment: Number(hasStarted),
    }
  }
  // An unknown token gives no students, and so zeros throughout.
  const students = delivery ? await readStudentResults(db, delivery, countOne, studentId) : []
  const total = (key: keyof ReturnType<typeof countOne>) => students.reduce((sum, one) => sum + one[key], 0)
  const parts = {
    numCorrect: total('numCorrect'),
    numPartlyCorrect: total('numPartlyCorrect'),
    numIncorrect: total('numIncorrect'),
    numToBeManuallyScored: total('numToBeManuallyScored'),
    numSkippedOrNotAnswered: total('numSkippedOrNotAnswered'),
  }
  // Right answers after a retry are already in numCorrect, so they stay out of parts, whose sum is
  // the total. Three correct, one of them retried, and one skipped make 4, not 5; two such
  // students make 8.
  return {
    ...parts,
    numCorrectWithRetries: total('numCorrectWithRetries'),
    numTotalQuestions: Object.values(parts).reduce((sum, part) => sum + part),
    numStudentsStartedAssessment: total('numStudentsStartedAssessment'),
    numStudentsDeliveredAssessment: students.length,
  }
}
