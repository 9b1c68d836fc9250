/*
 * Declares the requests by which staff give an assessment, pause or stop it, and read, score,
 * export or delete its results. Each route states who has access, what shape the input must have,
 * and a function that answers. Where the input holds an assessment token, requireDelivery turns it
 * into the delivery before the work is handed to the imported functions. Starting takes no such
 * token but returns one, which the later requests then name.
 */
import { z } from 'zod'
import { fromDeliveryForm } from '#assessment/model/deliveryForm.ts'
import { DELIVERY_MINUTES, ENGINE_REFUSALS } from '../../../contract/assessmentEngine.ts'
import type { User } from '../../auth/users.ts'
import { id, line, name } from '../../http/fields.ts'
import { languageOf } from '../../http/languageOf.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import type { SessionCall } from '../sessions/records.ts'
import { requirePresented } from '../sessions/rights.ts'
import { type Pressed, pressedAt } from './awayTime.ts'
import { bindDelivery } from './bindDelivery.ts'
import { countResponses, toContents } from './classCounts.ts'
import { readClock } from './clock.ts'
import { exportResults } from './exportResults.ts'
import { type Delivery, deleteAnswers, findDelivery, findSitting, listAttempts } from './records.ts'
import { listExpected, readSnapshot, readStudentResults, toConfiguration, toQuestionResult } from './results.ts'
import { requireDelivery } from './rights.ts'
import { pauseDelivery, stopDelivery } from './runningDelivery.ts'
import { scoreByHand } from './scoreByHand.ts'
import { startDelivery } from './startDelivery.ts'

const flag = z.boolean().optional()
const TOKEN = { assessmentToken: line }
const WHAT = { assessmentId: id, assessmentSectionId: id.optional() }

/**
 * The score has to be sent, but it may be null instead of a number.
 */
const HAND_SCORE = z.object({
  studentAssessmentToken: line,
  questionId: id,
  score: z.number().nullable(),
  lastUpdatedOn: z.number().optional(),
})

/**
 * The minutes matter only when timed is set. A timed delivery without timedMin is checked as if it
 * had 0 minutes, while timedMin without timed is not checked at all.
 */
const OPTIONS = z
  .object({
    scored: flag,
    provideSummary: flag,
    timed: flag,
    timedMin: z.number().optional(),
    navigateQuestions: flag,
    navigateDisable: flag,
    showAnswerFeedback: flag,
    skipQuestions: flag,
    randomizeQuestions: flag,
    resubmitQuestions: flag,
    showAnswerOnIncorrectResponse: flag,
  })
  .refine(({ timed, timedMin = 0 }) => !timed || (timedMin >= DELIVERY_MINUTES.min && timedMin <= DELIVERY_MINUTES.max))

type TeacherCall = SessionCall & { user: User; body: { assessmentToken: string } }

/**
 * For routes that have the token in their body. The export has it in the query and so calls
 * requireDelivery itself.
 */
const deliveryOf = (call: TeacherCall) => requireDelivery(call, call.body.assessmentToken)

/**
 * Reads the clock of the delivery alone, without a student. Where that has no remaining time, 0 is
 * sent.
 */
function toStarted(delivery: Delivery, now: number) {
  return { assessmentToken: delivery.token, remainingTime: readClock({ delivery }, now).remainingTime ?? 0 }
}

/** The pause holds from when it was pressed: a board whose network is gone shows that it tries. */
function setPause(call: TeacherCall & Pressed, isPaused: boolean): void {
  const delivery = deliveryOf(call)
  // Once the time is over, resuming is refused as well as pausing.
  if (readClock({ delivery }, call.now).isOver) throw refusal(409, ENGINE_REFUSALS.ended)
  // Only the pause is dated back to the press of the button. Resuming counts from the moment the
  // request is handled.
  pauseDelivery(call, delivery, isPaused, isPaused ? pressedAt(call) : call.now)
}

/** Giving an assessment, and reading and scoring its results. */
export const assessmentGiving = resource({
  /** `sectionId` is the class. */
  'POST /assessmentEngine/startAssessment': {
    access: 'ASSESSMENT_ACCESS',
    body: { ...WHAT, sectionId: line.optional(), assessmentDeliveryOptions: OPTIONS.optional() },
    answer: (call) => {
      const { sectionId, assessmentDeliveryOptions: options = {}, ...what } = call.body
      // No options, or an empty object, leave the settings undefined. As soon as one option is
      // sent, scoring is on unless it is switched off: { timed: true, timedMin: 20 } is read as {
      // scored: true, timed: true, timedMin: 20 }.
      const settings = Object.keys(options).length > 0 ? fromDeliveryForm({ scored: true, ...options }) : undefined
      const language = languageOf(call.headers)
      // An empty sectionId counts as no class.
      const wish = { ...what, kind: 'LIVE' as const, classId: sectionId || undefined, settings, language }
      const delivery = startDelivery(call, wish)
      return toStarted(delivery, call.now)
    },
  },
  'POST /assessmentEngine/startPreview': {
    access: 'ASSESSMENT_ACCESS',
    body: WHAT,
    // Unlike startAssessment, a preview is started without a class and without settings of its
    // own.
    answer: (call) =>
      toStarted(startDelivery(call, { ...call.body, kind: 'PREVIEW', language: languageOf(call.headers) }), call.now),
  },
  'POST /assessmentEngine/bindAssessmentTokenToSession': {
    access: 'staff',
    body: { ...TOKEN, sessionToken: line },
    // Both the delivery and the session are looked up before bindDelivery runs, so a refusal of
    // either leaves nothing half bound.
    answer: (call) => bindDelivery(call, deliveryOf(call), requirePresented(call, call.user, call.body.sessionToken)),
  },
  'POST /assessmentEngine/pauseAssessment': { access: 'staff', body: TOKEN, answer: (call) => setPause(call, true) },
  'POST /assessmentEngine/resumeAssessment': { access: 'staff', body: TOKEN, answer: (call) => setPause(call, false) },
  'POST /assessmentEngine/stopAssessment': {
    access: 'staff',
    body: TOKEN,
    answer: (call) => stopDelivery(call, deliveryOf(call)),
  },

  'POST /assessmentEngine/findAssessmentConfiguration': {
    access: 'staff',
    body: TOKEN,
    answer: (call) => toConfiguration(deliveryOf(call), call.now),
  },
  'POST /assessmentEngine/findStudents': {
    access: 'staff',
    body: TOKEN,
    // The responses are taken out of each student's result before it is sent.
    answer: (call) => readStudentResults(call.db, deliveryOf(call), ({ responses: _, ...student }) => student),
  },
  /** Who is through. */
  'POST /assessmentEngine/getAssessmentResults': {
    access: 'staff',
    body: TOKEN,
    answer: (call) => {
      const delivery = deliveryOf(call)
      // The list is of the students expected, so those who haven't finished are in it too, with
      // hasCompleted false.
      const students = listExpected(call.db, delivery).map(({ studentId, status }) => ({
        studentId,
        hasCompleted: status === 'ENDED',
      }))
      return [{ ...toConfiguration(delivery, call.now), students }]
    },
  },
  'POST /assessmentEngine/getAssessmentResultSnapshot': {
    access: 'staff',
    body: TOKEN,
    answer: (call) => readSnapshot(call.db, deliveryOf(call), call.now),
  },
  /** One student's response to one question, with all words and drawings. */
  'POST /assessmentEngine/getStudentResponses': {
    access: 'staff',
    body: { ...TOKEN, questionId: id, studentAssessmentToken: line },
    answer: (call) => {
      const { db, body } = call
      const { questionId, studentAssessmentToken } = body
      const sitting = findSitting(db, studentAssessmentToken)
      // The sitting is found by the student's token alone, so it has to be matched with the
      // delivery named in the request. If it belongs to another one, or there is no such sitting,
      // the list is empty. requireDelivery runs in both cases, before any attempt is read.
      if (sitting?.delivery.token !== deliveryOf(call).token) return []
      const attempts = listAttempts(db, studentAssessmentToken, { questionId, withCards: true, isWhole: true })
      return [toQuestionResult(sitting, questionId, attempts)]
    },
  },
  'POST /assessmentEngine/scoreStudentActivity': {
    access: 'staff',
    body: {
      scores: z.array(HAND_SCORE).max(1000),
    },
    // The body names no delivery. Each score carries the token of its student instead, and one
    // request can hold scores of up to 1000 entries.
    answer: (call) => scoreByHand(call, call.body.scores),
  },

  'POST /assessmentEngine/viewAssessmentOverviewFullyLoaded': {
    access: 'staff',
    body: TOKEN,
    answer: async (call) => {
      const delivery = deliveryOf(call)
      // Where two parts have a key in common, the later one wins.
      return {
        ...toConfiguration(delivery, call.now),
        ...(await countResponses(call, delivery.token)),
        ...toContents(call, delivery),
      }
    },
  },
  'POST /assessmentEngine/updateAssessmentTrackerTitle': {
    access: 'staff',
    body: { ...TOKEN, assessmentTrackerTitle: name(255) },
    answer: (call) => {
      const sql = 'UPDATE delivery SET title = ? WHERE token = ?'
      // The delivery is looked up while the arguments are put together, so if that is refused, the
      // update doesn't run.
      call.db.run(sql, call.body.assessmentTrackerTitle, deliveryOf(call).token)
    },
  },
  'POST /assessmentEngine/deleteDeliveredAssessment': {
    access: 'staff',
    body: TOKEN,
    answer: async (call) => {
      // Another window of the teacher's may have deleted it already.
      if (!findDelivery(call.db, call.body.assessmentToken)) return undefined
      // The order matters: the delivery is stopped, then its answers are deleted, and its own row
      // goes last, in the function that is returned. If deleting the answers fails, the row is
      // still there, and the request can be sent again.
      const delivery = deliveryOf(call)
      stopDelivery(call, delivery)
      await deleteAnswers(call.db, [delivery.token])
      return () => void call.db.run('DELETE FROM delivery WHERE token = ?', delivery.token)
    },
  },
  'GET /assessmentEngine/exportAssessmentSummaryForSection': {
    access: 'staff',
    query: TOKEN,
    answer: (call) =>
      exportResults(call.db, requireDelivery(call, call.query.assessmentToken), languageOf(call.headers)),
  },
})
