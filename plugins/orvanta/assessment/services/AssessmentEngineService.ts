/*
 * Sends the requests of a delivered assessment as posts under `assessmentEngine/` and hands back
 * the bare data. Student calls go through a factory that adds the user token to each body; the
 * shared service includes one such set made without a token reader, next to calls for results and
 * scoring that add no user token. The export alone sends nothing and only builds an address.
 */
import { FetchClient, type FetchOptions } from '#foundation/rest/FetchClient.ts'
import type {
  AnswerReply,
  AssessmentResultSnapshot,
  DeliveryConfiguration,
  HandScore,
  QuestionResult,
  QuestionSet,
  QuestionStep,
  StudentResult,
  StudentStart,
} from '#tenant-server/contract/assessmentEngine.ts'
import {
  allStudentResponsesForActivityFactory,
  studentResponseForAssessmentFactory,
} from '../model/responseFactories.ts'

/**
 * `Data` is the caller's claim about the answer: the cast checks nothing at run time.
 */
export async function askEngine<Data = unknown>(operation: string, body: object, options?: FetchOptions) {
  return (await FetchClient.post(`assessmentEngine/${operation}`, body, options)).data as Data
}

/**
 * Derived from the factory, so a request added there belongs to the type at once.
 */
export type StudentEngine = ReturnType<typeof createStudentEngine>

/** A student's requests. One who is in a session is known by its user token, anybody else by the sign-in. */
export function createStudentEngine(readUserToken: () => string | undefined = () => undefined) {
  // The token is read anew for each request, so one that arrives after the engine was made is
  // still used. It is spread last and replaces a `userToken` in the body; an empty one becomes
  // undefined.
  const ask = <Data>(operation: string, body: object) =>
    askEngine<Data>(operation, { ...body, userToken: readUserToken() || undefined }, { care: 'repeated' })
  return {
    /** With a student's token it is refused to everybody else. */
    joinAssessment: (wanted: { assessmentToken: string; studentAssessmentToken?: string }) => {
      // Only these two fields are passed on, whatever else the caller's object carries.
      const { assessmentToken, studentAssessmentToken } = wanted
      const named = { assessmentToken, studentAssessmentToken }
      return ask<{ studentAssessmentToken: string; lessonName: string }>('joinAssessment', named)
    },
    startStudentAssessment: (assessmentToken: string) =>
      ask<StudentStart>('startStudentAssessment', { assessmentToken }),
    /** It names the question that is left. */
    nextQuestion: (studentAssessmentToken: string, questionId: string) =>
      ask<QuestionStep>('nextQuestion', { studentAssessmentToken, questionId }),
    gotoQuestion: (studentAssessmentToken: string, questionId: string) =>
      ask<QuestionStep>('gotoQuestion', { studentAssessmentToken, questionId }),
    // The answer is the body itself, so its fields stand at the top level beside the user token.
    submitAnswer: (answer: object) => ask<AnswerReply>('submitAnswer', answer),
    flagQuestion: (studentAssessmentToken: string, questionId: string, flagged: boolean) =>
      ask('flagQuestion', { studentAssessmentToken, questionId, flagged }),
    getQuestionSet: (studentAssessmentToken: string) => ask<QuestionSet>('getQuestionSet', { studentAssessmentToken }),
    finishAssessment: (studentAssessmentToken: string, round?: string) =>
      ask('finishAssessment', { studentAssessmentToken, round }),
  }
}

/** The answers to delivered assessments, and their results. A refusal rejects with its key. */
export const AssessmentEngineService = {
  ...createStudentEngine(),
  allStudentResponsesForActivityFactory,
  studentResponseForAssessmentFactory,

  findAssessmentConfiguration: (assessmentToken: string) =>
    askEngine<DeliveryConfiguration>('findAssessmentConfiguration', { assessmentToken }),

  // These students come without their `responses`, which the type leaves out.
  findStudents: (assessmentToken: string) =>
    askEngine<Omit<StudentResult, 'responses'>[]>('findStudents', { assessmentToken }),

  getAssessmentResultSnapshot: (assessmentToken: string) =>
    askEngine<AssessmentResultSnapshot>('getAssessmentResultSnapshot', { assessmentToken }),

  getStudentResponses: (assessmentToken: string, questionId: string, studentAssessmentToken: string) =>
    askEngine<QuestionResult[]>('getStudentResponses', { assessmentToken, questionId, studentAssessmentToken }),

  // The body has to be an object, so the list is wrapped under `scores`; one call can carry
  // several.
  scoreStudentActivity: (scores: HandScore[]) => askEngine<QuestionResult[]>('scoreStudentActivity', { scores }),

  /** The address of the file. */
  exportAssessmentSummary: (assessmentToken: string) =>
    `${FetchClient.env}/assessmentEngine/exportAssessmentSummaryForSection?assessmentToken=${encodeURIComponent(assessmentToken)}`,
}
