/*
 * Works out a delivery's results from the stored attempts at each reading. `listExpected` gives
 * the students; for each, `toStudentResult` loads the attempts, has `toQuestionResult` sum up
 * every question and `toAttemptResult` every attempt, and derives the total and the struggle
 * factor. `readSnapshot` and `readStudentResults` both go student by student, the one writing
 * JSON, the other keeping only what its caller picks. Listing the students of a running live
 * delivery may also write to the store.
 */
import { round, sum } from '#foundation/utils/numbers.ts'
import { maxPoints } from '#question-types/rules/maxPoints.ts'
import type {
  AssessmentResultSnapshot,
  AttemptResult,
  DeliveryConfiguration,
  QuestionResult,
  ResultQuestion,
  StudentResult,
} from '../../../contract/assessmentEngine.ts'
import { LongJson } from '../../http/LongJson.ts'
import type { Store } from '../../store/Store.ts'
import { inTurn } from '../../work/inTurn.ts'
import { nameOfWork } from '../classes/nameOfWork.ts'
import { readClock } from './clock.ts'
import { judgePoints } from './feedBack.ts'
import {
  type Attempt,
  byQuestion,
  type Delivery,
  enrolClass,
  listAttempts,
  listQuestions,
  listStudents,
  type Sitting,
  type StudentDelivery,
} from './records.ts'
import { orderOf } from './route.ts'
import { toDetails } from './takeAssessment.ts'

/**
 * The comparison is strict: one right and one wrong attempt make exactly 0.5, which isn't
 * struggling yet.
 */
const STRUGGLING_ABOVE = 0.5

export function toConfiguration(delivery: Delivery, now: number): DeliveryConfiguration {
  const { token: assessmentToken, assessmentId, classId, deliveredAt: deliveredDate, status } = delivery
  const about = { assessmentToken, assessmentId, sectionId: classId ?? undefined, deliveredDate, status }
  // `about` comes last, so its fields win over any of the same name from the two others.
  return { ...toDetails(delivery), ...readClock({ delivery }, now), ...about }
}

type Snapshot = Omit<AssessmentResultSnapshot, 'studentResults'> & { studentResults: LongJson }

export function readSnapshot(db: Store, delivery: Delivery, now: number): Snapshot {
  const students = listExpected(db, delivery)
  return {
    ...toConfiguration(delivery, now),
    name: nameOfWork(db, delivery.title, delivery.classId),
    sections: delivery.outline.sections,
    activities: listResultQuestions(db, delivery),
    studentResults: LongJson.list(function* () {
      // Attempts are read only when the generator reaches their student, so whole results needn't
      // exist side by side as objects.
      for (const student of students) yield JSON.stringify(toStudentResult(db, { delivery, student }))
    }),
  }
}

export function listResultQuestions(db: Store, { token, settings }: Delivery): ResultQuestion[] {
  return listQuestions(db, token).map((question) => {
    // In an unscored delivery every question gets 0, which also turns `scoringEnabled` off.
    const maxScore = settings.scored ? maxPoints(question) : 0
    return { ...question, maxScore, fullyLoaded: true, scoringEnabled: maxScore > 0 }
  })
}

/** Everybody who was expected or has come, by name. */
export function listExpected(db: Store, delivery: Delivery): StudentDelivery[] {
  // Whoever has joined the class since the start gets a place here. After the end nobody is added,
  // so a later change to the class list adds no absent students to old results.
  if (delivery.kind === 'LIVE' && delivery.status !== 'ENDED') enrolClass(db, delivery)
  return listStudents(db, delivery.token)
}

/**
 * What is kept of each student's result, which has the points of every question; of one student, if that is named. All
 * whole results of a hall may be more than the server has memory for.
 */
export function readStudentResults<Kept>(
  db: Store,
  delivery: Delivery,
  keep: (result: StudentResult) => Kept,
  studentId?: string,
): Promise<Kept[]> {
  // Without a `studentId` each student is compared with their own id, so all pass. An id that
  // isn't on the list gives an empty result.
  const students = listExpected(db, delivery).filter(
    (student) => student.studentId === (studentId ?? student.studentId),
  )
  return inTurn(students, (student) => keep(toStudentResult(db, { delivery, student })))
}

export function toStudentResult(db: Store, sitting: Sitting): StudentResult {
  const { delivery, student } = sitting
  // One query fetches the attempts at all questions. It leaves drawings out and brings only the
  // beginning of long answers.
  const attemptsAt = byQuestion(listAttempts(db, student.token))
  const responses = orderOf(delivery.outline.stages).map((id) => toQuestionResult(sitting, id, attemptsAt(id)))
  // Earlier attempts count as much as the last one. Statuses such as SKIPPED or ANSWERED fall out
  // of the three counts below.
  const statuses = responses.flatMap((last) => [...last.retries, last]).map(({ responseStatus }) => responseStatus)
  const [right, partly, wrong] = (['CORRECT', 'PARTIALLY_CORRECT', 'INCORRECT'] as const).map(
    (verdict) => statuses.filter((status) => status === verdict).length,
  ) as [number, number, number]
  // What is partly right is half a mistake.
  const mistakes = wrong + partly / 2
  // Without mistakes this stays 0, which also avoids 0 / 0 where nothing has been judged. One
  // right, one partly right and two wrong make 2.5 / 4 = 0.625.
  const struggleFactor = mistakes && mistakes / (right + partly + wrong)
  return {
    id: student.studentId,
    firstName: student.firstName,
    lastName: student.lastName,
    namesakeLogin: student.namesakeLogin,
    studentAssessmentToken: student.token,
    hasStarted: student.status !== 'CREATED',
    hasCompleted: student.status === 'ENDED',
    currentQuestionId: delivery.status === 'ENDED' ? null : student.place,
    struggleFactor,
    struggling: struggleFactor > STRUGGLING_ABOVE,
    totalScore: delivery.settings.scored ? round(sum(responses.map(({ score }) => score || 0)), -2) : null,
    responses,
  }
}

/**
 * The attempts must come in the order of `listAttempts`, since the last one gives the question its
 * status and score, and those before it become `retries`.
 */
export function toQuestionResult(sitting: Sitting, questionId: string, attempts: readonly Attempt[]): QuestionResult {
  const { delivery, student } = sitting
  const all = attempts.map((attempt) => toAttemptResult(attempt, delivery.settings.scored))
  // Used only when there is no attempt: an answer outweighs a mark as skipped.
  const responseStatus = student.marks.skipped.includes(questionId) ? 'SKIPPED' : 'NOT_ATTEMPTED'
  const retries = all.slice(0, -1)
  return {
    ...(all.at(-1) ?? { responseStatus, scoreStatus: 'NOT_SCORED', score: '', responseTime: toMinutes(0) }),
    studentId: student.studentId,
    studentAssessmentToken: student.token,
    questionId,
    retryCount: retries.length,
    incorrectCount: all.filter((one) => ['INCORRECT', 'PARTIALLY_CORRECT'].includes(one.responseStatus)).length,
    retries,
  }
}

function toAttemptResult(attempt: Attempt, isScored: boolean): AttemptResult {
  const { answer, grade, handScore, responseTime, isLate, isCut, lastUpdatedOn } = attempt
  // Parts are renamed from `activityId` to `questionId`, each with its own verdict; a part that
  // the grade doesn't list has none.
  const given = {
    ...answer,
    lastUpdatedOn,
    ...(isLate && { isLate }),
    ...(isCut && { isCut }),
    responseTime: toMinutes(responseTime),
    answers: answer.answers?.map(({ activityId, ...part }) => ({
      ...part,
      questionId: activityId,
      responseStatus: grade.parts.find((judged) => judged.activityId === activityId)?.status,
    })),
  }
  // Points by hand come first: they count for a late answer too, and where the delivery isn't
  // scored.
  if (handScore !== null) {
    const responseStatus = judgePoints(handScore, grade.maximum)
    return { ...given, responseStatus, scoreStatus: 'MANUALLY_SCORED', score: handScore }
  }
  const hasPoints = isScored && grade.maximum > 0
  // A late answer that could have points shows neither verdict nor score until a teacher gives
  // some.
  if (isLate && hasPoints) return { ...given, responseStatus: 'ANSWERED', scoreStatus: 'SCORABLE', score: '' }
  const scoreStatus = hasPoints ? grade.scoreStatus : 'NOT_SCORED'
  return { ...given, responseStatus: grade.status, scoreStatus, score: scoreStatus === 'SCORED' ? grade.points : '' }
}

function toMinutes(milliseconds: number): string {
  // Rounding to whole seconds before splitting keeps 60 out of the seconds: 119,600 ms become 120
  // s and so 02:00. Hours aren't split off: 3,900,000 ms give 65:00.
  const seconds = Math.round(milliseconds / 1000)
  return [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':')
}
