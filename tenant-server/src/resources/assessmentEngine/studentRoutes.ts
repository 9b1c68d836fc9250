/*
 * Maps the requests of a student's page to the functions that take an assessment. The routes are
 * public, so the right to act is settled inside each answer: the caller either proves a place in a
 * session, joins the delivery, or is matched to the sitting that the student token names. Only
 * then is the sitting handed on.
 */
import { z } from 'zod'
import { id, line } from '../../http/fields.ts'
import { resource } from '../../http/resource.ts'
import { cleanAhead } from '../../richText/cleanAhead.ts'
import { inWorker } from '../../work/inWorker.ts'
import { LONGEST_READ_AT_ONCE } from '../polls/shownCard.ts'
import { learnerIdOf } from '../sessions/records.ts'
import { requireMember } from '../sessions/rights.ts'
import { readSubmission, SITTING, type Submission } from './readAnswer.ts'
import { requireSitting, type StudentCall } from './rights.ts'
import { submitAnswer } from './submitAnswer.ts'
import {
  finishSitting,
  flagQuestion,
  gotoQuestion,
  joinDelivery,
  leaveQuestion,
  listQuestionSet,
  startSitting,
} from './takeAssessment.ts'

const MB = 1024 * 1024
const JOINING = { userToken: line.optional(), assessmentToken: line }

/**
 * `afterwards` is passed on to requireReleased. Submitting, listing the questions and finishing
 * set it; moving about and flagging don't.
 */
const sittingOf = (call: StudentCall & { body: { studentAssessmentToken: string } }, afterwards = false) =>
  requireSitting(call, call.body.studentAssessmentToken, afterwards)

/** Taking a delivered assessment. Guests call these too; each row asks who the caller is. */
export const assessmentTaking = resource({
  /** Pages that were opened before an update ask for it on their way into a test. */
  'POST /assessmentEngine/getTempUser': {
    access: 'public',
    body: { userToken: line },
    answer: (call) => ({ id: learnerIdOf(requireMember(call, call.body.userToken)) }),
  },
  'POST /assessmentEngine/joinAssessment': {
    access: 'public',
    body: { ...JOINING, studentAssessmentToken: line.optional() },
    // Both ways return the token of the student row that was found for this caller. A token sent
    // along is refused if it belongs to somebody else, and without one the caller joins.
    answer: (call) => {
      const { assessmentToken, studentAssessmentToken } = call.body
      // At a shared device somebody else may have signed in since the page was first opened.
      const { delivery, student } = studentAssessmentToken
        ? requireSitting(call, studentAssessmentToken)
        : joinDelivery(call, assessmentToken)
      return { studentAssessmentToken: student.token, lessonName: delivery.title }
    },
  },
  'POST /assessmentEngine/startStudentAssessment': {
    access: 'public',
    body: JOINING,
    // Joins by itself, so starting works from the assessment's token and needs no student token.
    answer: (call) => startSitting(call, joinDelivery(call, call.body.assessmentToken)),
  },
  'POST /assessmentEngine/nextQuestion': {
    access: 'public',
    body: { ...SITTING, questionId: id },
    answer: (call) => leaveQuestion(call, sittingOf(call), call.body.questionId),
  },
  'POST /assessmentEngine/gotoQuestion': {
    access: 'public',
    body: { ...SITTING, questionId: id },
    answer: (call) => gotoQuestion(call, sittingOf(call), call.body.questionId),
  },
  'POST /assessmentEngine/submitAnswer': {
    access: 'public',
    limit: 4 * MB,
    // Somebody may have written by hand for a whole lesson.
    studentLimit: 10 * MB,
    // No body is declared, as the raw text is read here: short ones at once, long ones in a
    // worker, so that a big answer doesn't hold up other requests.
    answer: (call) => {
      // The parsed submission takes the place of the body, because the checks for the sitting look
      // there for the tokens.
      const submit = (sent: Submission) => submitAnswer(call, sittingOf({ ...call, body: sent }, true), sent)
      if (call.text.length <= LONGEST_READ_AT_ONCE) return submit(readSubmission(call.text))
      return inWorker('readSubmission', call.text).then(async (sent) => {
        const storeCleaned = await cleanAhead([sent.answer ?? ''])
        // Hands back a function in place of a result. The sitting is looked up only when that
        // runs, so a delivery that was stopped or reset while the worker was reading is seen as it
        // is then.
        return () => storeCleaned(() => submit(sent))
      })
    },
  },
  'POST /assessmentEngine/flagQuestion': {
    access: 'public',
    body: { ...SITTING, questionId: id, flagged: z.boolean() },
    answer: (call) => flagQuestion(call, sittingOf(call), call.body.questionId, call.body.flagged),
  },
  'POST /assessmentEngine/getQuestionSet': {
    access: 'public',
    body: SITTING,
    answer: (call) => listQuestionSet(call, sittingOf(call, true)),
  },
  'POST /assessmentEngine/finishAssessment': {
    access: 'public',
    body: { ...SITTING, round: line.optional() },
    // The round is the one resetStudent renews, so a finish sent before a reset carries the old
    // one.
    answer: (call) => finishSitting(call, sittingOf(call, true), call.body.round),
  },
})
