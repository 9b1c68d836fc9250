import { z } from 'zod'
import { id, line } from '../../http/fields.ts'
import { resource } from '../../http/resource.ts'
import { learnerIdOf } from '../sessions/records.ts'
import { requireMember } from '../sessions/rights.ts'
import { ANSWER_FIELDS } from './readAnswer.ts'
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

const DAY = 24 * 60 * 60_000
const JOINING = { userToken: line.optional(), assessmentToken: line }
const SITTING = { userToken: line.optional(), studentAssessmentToken: line }

const sittingOf = (call: StudentCall & { body: { studentAssessmentToken: string } }, afterwards = false) =>
  requireSitting(call, call.body.studentAssessmentToken, afterwards)

/** Taking a delivered assessment. Guests call these too; each row asks who the caller is. */
export const assessmentTaking = resource({
  'POST /assessmentEngine/getTempUser': {
    access: 'public',
    body: { userToken: line },
    answer: (call) => ({ id: learnerIdOf(requireMember(call, call.body.userToken)) }),
  },
  'POST /assessmentEngine/joinAssessment': {
    access: 'public',
    body: { ...JOINING, studentAssessmentToken: line.optional() },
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
    limit: 4 * 1024 * 1024,
    body: {
      ...SITTING,
      ...ANSWER_FIELDS,
      activityId: id,
      attemptId: id.optional(),
      basedOn: id.nullish(),
      round: line.optional(),
      skipped: z.boolean().optional(),
      // A device's clock that jumps must not cost the answer.
      responseTime: z.number().optional(),
    },
    answer: (call) => {
      const responseTime = Math.round(Math.min(Math.max(call.body.responseTime ?? 0, 0), DAY))
      return submitAnswer(call, sittingOf(call, true), { ...call.body, responseTime })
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
    answer: (call) => finishSitting(call, sittingOf(call, true), call.body.round),
  },
})
