import type { DeliveryFlags } from '#assessment/model/Assessment.ts'
import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import type { Answer, PartAnswer } from '#question-types/rules/Answer.ts'
import type { StudentQuestion } from '#question-types/rules/StudentQuestion.ts'

/** Why the engine turns a request down. */
export const ENGINE_REFUSALS = {
  notFound: 'student.tracker.not.found',
  paused: 'assessment.tracker.paused',
  ended: 'error.assessmentEngine.ended',
  noQuestions: 'error.assessmentEngine.noQuestions',
  resubmitExceeded: 'error.assessmentEngine.resubmit.exceeded',
  notAllowed: 'error.assessmentEngine.notAllowed',
  invalidAnswer: 'error.assessmentEngine.invalidAnswer',
  invalidScore: 'error.assessmentEngine.invalidScore',
} as const

export const DELIVERY_MINUTES = { min: 1, max: 600 } as const

export type DeliverySettings = Required<DeliveryFlags>
export type DeliveryStatus = 'STARTED' | 'PAUSED' | 'ENDED'
export type Verdict = 'CORRECT' | 'PARTIALLY_CORRECT' | 'INCORRECT' | 'ANSWERED'

export interface DeliveryDetails extends DeliverySettings {
  title: string
  questionCount: number
  leveled: boolean
}

/** Every reply to a student has it. */
export interface Clock {
  /** Seconds; null without a limit. */
  remainingTime: number | null
  /** Time is up, or the teacher has stopped it with time left or without a limit. */
  isOver: boolean
}

/** An option of the key. */
export type KeyOption = Pick<QuestionOption, 'id' | 'optionText' | 'tolerance' | 'metadata'>

export interface PartFeedBack extends PartAnswer {
  activityResponseStatus: Verdict
  inCorrectFeedback?: string
  correctOptions?: KeyOption[]
}

/** A student's own last answer, with as much of its grade as the student may know. */
export interface GradedResponse extends Omit<Answer, 'answers'> {
  attemptId: string
  activityResponseStatus: Verdict
  numberOfRetriesRemaining: number
  showCorrectAnswer: boolean
  answerFeedBacks?: PartFeedBack[]
  optionFeedbacks?: { activityOptionId: string; feedback: string }[]
  correctFeedback?: string
  inCorrectFeedback?: string
  correctOptions?: KeyOption[]
}

/** What a student hears of an answer; of a skip only the clock. */
export interface AnswerReply extends Clock, Partial<GradedResponse> {
  /** It came after the end. The teacher sees it, and decides whether it counts. */
  isLate?: boolean
  /** It wasn't taken: since it was begun, its student has given the answer that this reply describes. */
  isOvertaken?: boolean
}

export interface DeliveredQuestion extends StudentQuestion {
  questionNumber: number
  /** It may be skipped, and can't be answered then. */
  isSkipFinal?: boolean
  feedBack?: GradedResponse
}

/** After the last question comes a record without id. */
export interface QuestionStep extends Clock {
  questionData: Partial<DeliveredQuestion>
  /** The level goes on only once more of its questions are answered, so this one has come again. */
  isReturned?: boolean
  /** Another one from each time that the student begins anew. */
  round?: string
}

export interface StudentStart extends QuestionStep {
  studentAssessmentToken: string
  assessmentDetails: DeliveryDetails
  flaggedQuestionIds: string[]
  hasFinished: boolean
}

export interface SentAnswer extends Answer {
  studentAssessmentToken: string
  activityId: string
  /** An answer that is sent again under the same id counts once. */
  attemptId?: string
  /** The last answer that its writer knew of; null if there was none. */
  basedOn?: string | null
  /** In which it was written. */
  round?: string
  skipped?: boolean
  /** Milliseconds. */
  responseTime?: number
}

export interface QuestionSetEntry {
  questionId: string
  questionNumber: number
  questionText?: string
  questionStatus?: Verdict
  /** Of the last answer. */
  attemptId?: string
  seen: boolean
  skipped: boolean
  flagged: boolean
  numberOfRetriesRemaining: number
}

export interface QuestionSet extends Clock {
  questionSet: QuestionSetEntry[]
  round?: string
}

export type ResponseStatus = Verdict | 'SKIPPED' | 'NOT_ATTEMPTED'
export type ScoreStatus = 'SCORED' | 'SCORABLE' | 'MANUALLY_SCORED' | 'NOT_SCORED'

/** One attempt as the teacher reads it. */
export interface AttemptResult extends Pick<Answer, 'answer' | 'optionAnswers' | 'jsonAnswer'> {
  responseStatus: ResponseStatus
  scoreStatus: ScoreStatus
  /** Empty while it has no points. */
  score: number | ''
  /** "mm:ss" */
  responseTime: string
  /** It came after the end. */
  isLate?: boolean
  /** Only the beginning of a long answer is here: `getStudentResponses` tells the whole. */
  isCut?: boolean
  /** When it was given or last scored by hand; none while there is no answer. */
  lastUpdatedOn?: number
  answers?: (Omit<PartAnswer, 'activityId'> & { questionId: string; responseStatus?: ResponseStatus })[]
}

/** A student's response to a question: the last attempt, with the earlier ones. */
export interface QuestionResult extends AttemptResult {
  studentId: string
  studentAssessmentToken: string
  questionId: string
  retryCount: number
  incorrectCount: number
  retries: AttemptResult[]
}

export interface StudentResult {
  id: string
  firstName: string
  lastName: string
  /** The user name, only of somebody who shares the full name with another student. */
  namesakeLogin: string | null
  studentAssessmentToken: string
  hasStarted: boolean
  hasCompleted: boolean
  currentQuestionId: string | null
  struggleFactor: number
  struggling: boolean
  /** Null in a delivery that isn't scored. */
  totalScore: number | null
  /** In the order of the questions. */
  responses: QuestionResult[]
}

export interface ResultQuestion extends Question {
  fullyLoaded: boolean
  scoringEnabled: boolean
  maxScore: number
}

export interface DeliveryConfiguration extends DeliveryDetails, Clock {
  assessmentToken: string
  assessmentId: string
  /** The class. */
  sectionId?: string
  deliveredDate: number
  status: DeliveryStatus
}

/** The cards of creative answers are left out; `getStudentResponses` has them. */
export interface AssessmentResultSnapshot extends DeliveryConfiguration {
  /** The title, with the class. */
  name: string
  sections: { id: string; title: string; questionCount: number }[]
  activities: ResultQuestion[]
  studentResults: StudentResult[]
}

export interface HandScore {
  studentAssessmentToken: string
  questionId: string
  /** Null takes the teacher's score back. */
  score: number | null
  /** As the page has loaded the answer. */
  lastUpdatedOn?: number
}
