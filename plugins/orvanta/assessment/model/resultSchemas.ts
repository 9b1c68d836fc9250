// Kept for its names: nothing in the product uses this file.

import { build } from '#foundation/records/Schema.ts'
import { CardSchema } from '#lesson/model/CardSchema.ts'

/** One chosen option. The back-end spells the wire name of its container this way. */
export const studentActivitySubmissionSchema = build(
  {
    id: { type: String, map: 'activityOptionId' },
    matchingContainerName: { type: String, map: 'macthingContainerAnswer' },
    matchingContainerAnswer: String,
  },
  'ui-assessment.studentActivitySubmissionSchema',
)

const partResponseSchema = build({
  activityOptionId: String,
  id: { type: String, map: 'studentAssessmentActivityId' },
  studentAssessmentToken: String,
  studentId: String,
  questionId: String,
  retryCount: Number,
  incorrectCount: Number,
  responseTime: String,
  responseStatus: { type: String, map: 'activityResponseStatus', default: 'NOT_ATTEMPTED' },
  answer: String,
  letter: String,
  jsonAnswer: CardSchema,
  optionAnswers: [studentActivitySubmissionSchema],
  score: Number,
  requestedScore: Number,
  totalScore: Number,
  struggleFactor: { type: Number, default: 0 },
  struggling: Boolean,
  scoreStatus: { type: String, map: 'activityScoreStatus' },
})

/** One student's response to one question; `answers` are those to its sub-questions. */
export const studentActivityResponseSchema = build(
  partResponseSchema.extend({ answers: [partResponseSchema] }),
  'ui-assessment.studentActivityResponseSchema',
)

export const studentAssessmentResultSchema = build(
  {
    studentId: String,
    studentAssessmentToken: String,
    hasCompleted: Boolean,
    struggleFactor: Number,
    struggling: Boolean,
    totalScore: Number,
    studentResponses: { type: [studentActivityResponseSchema], map: 'responses' },
  },
  'ui-assessment.studentAssessmentResultSchema',
)

/** The results of one delivered section. */
export const assessmentResultSchema = build(
  {
    assessmentId: String,
    assessmentToken: String,
    sectionId: String,
    status: String,
    studentResults: { type: [studentAssessmentResultSchema], map: 'students' },
  },
  'ui-assessment.assessmentResultSchema',
)

/** Every attempt of one student at one question. @public */
export const activityResultSchema = build(
  { studentId: String, retries: [studentActivityResponseSchema] },
  'ui-assessment.activityResultSchema',
)

/** @public */
export const studentActivityResultSchema = build(
  { questionId: String, retries: [studentActivityResponseSchema] },
  'ui-assessment.studentActivityResultSchema',
)

/** @public */
export const studentSchema = build(
  { id: String, firstName: String, lastName: String, middleName: String, hiddenName: String },
  'ui-assessment.studentSchema',
)
