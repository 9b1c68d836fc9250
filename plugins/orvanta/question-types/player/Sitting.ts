import { createStudentEngine, type StudentEngine } from '#assessment/services/AssessmentEngineService.ts'
import type { LearnerChannelService } from '#classes/learner/session/LearnerChannelService.ts'
import type {
  AnswerReply,
  DeliveryDetails,
  QuestionSet,
  QuestionStep,
  SentAnswer,
  StudentStart,
} from '#tenant-server/contract/assessmentEngine.ts'

/** One student's way through one assessment, whoever runs it. Every request may be repeated. */
export interface Sitting {
  /** Starts, or goes on at the student's place. */
  init(): Promise<StudentStart>
  submitResponse(answer: SentAnswer): Promise<AnswerReply>
  nextQuestion(leftId: string): Promise<QuestionStep>
  /** The authoring application's questions go by their numbers. */
  gotoQuestion(question: string | number): Promise<QuestionStep>
  getQuestionSet(): Promise<QuestionSet>
  flagQuestion(questionId: string, isFlagged: boolean): Promise<unknown>
  finishAssessment(round?: string): Promise<unknown>
}

export interface SittingSetting {
  assessmentToken: string
  /** Of the session; without one the sign-in tells who the student is. */
  userToken?: string
  sourceSystem?: string
  communicator?: LearnerChannelService
  /** This and the following are for the authoring application, which keeps nothing for the student. */
  assessmentDetails?: Partial<DeliveryDetails>
  studentId?: string
  studentName?: string
  onActivityAnswered?(questionNumber: number): unknown
  onActivitySkipped?(questionNumber: number): unknown
}

/** An assessment that the school runs. */
export function sitAtSchool({ assessmentToken, userToken }: SittingSetting): Sitting {
  const engine: StudentEngine = createStudentEngine(() => userToken)
  let token = ''
  return {
    async init() {
      const start = await engine.startStudentAssessment(assessmentToken)
      token = start.studentAssessmentToken
      return start
    },
    submitResponse: engine.submitAnswer,
    nextQuestion: (leftId) => engine.nextQuestion(token, leftId),
    gotoQuestion: (question) => engine.gotoQuestion(token, String(question)),
    getQuestionSet: () => engine.getQuestionSet(token),
    flagQuestion: (questionId, isFlagged) => engine.flagQuestion(token, questionId, isFlagged),
    finishAssessment: (round) => engine.finishAssessment(token, round),
  }
}
