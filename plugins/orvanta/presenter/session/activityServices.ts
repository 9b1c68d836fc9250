import type { NewCard } from '#lesson/model/Lesson.ts'
import type { QuestionResponse, QuestionSession } from './sessionRecords.ts'

/** The quick polls by their kind, each with the operation that starts it. */
export const POLL_START_OPERATIONS = {
  creative: 'startCreative',
  'word-seed': 'startWordSeed',
  text: 'startText',
  number: 'startNumber',
  multiple: 'startMultipleChoice',
  scale: 'startScale',
  'true-false': 'startTrueFalse',
  'yes-no-other': 'startYesNoOther',
} as const

type StartOperation = (typeof POLL_START_OPERATIONS)[keyof typeof POLL_START_OPERATIONS]

/** What a session needs of the polls. */
export interface Polls extends Record<StartOperation, (options?: never) => Promise<QuestionSession>> {
  setCurrentLessonId(lessonId: string | undefined): void
  setCurrentCard(card: NewCard): void
  /** `registerRoskelq` is set while the poll collects names from handsets. */
  getActivePoll(): (QuestionSession & { registerRoskelq?: boolean }) | undefined
  stopPoll(): Promise<unknown>
  joinMasterPoll(poll: QuestionSession): void
  stopMasterPoll(): void
  updatePollRecord(poll: QuestionSession): void
  bindPollCardToSession(cardId: string): Promise<unknown>
  findPollById(pollId: string): Promise<QuestionSession>
  findPollsByLesson(lessonId: string | undefined, sectionId: string | undefined): Promise<QuestionSession[]>
  findPollResponse(
    responseId: string,
    activityTypeId: string,
    shortDrawingsOnly: boolean,
  ): Promise<QuestionResponse | undefined>
  getPollResponses(pollId: string, latestOnly: boolean): Promise<QuestionResponse[]>
  getAssessmentCountForLesson(lessonId: string, sectionId: string): Promise<number>
}

/** What a session needs of the delivery of assessments. */
export interface Deliveries {
  startAssessment(
    assessmentId: string,
    sectionId: string | undefined,
    assessmentSectionId: string | undefined,
    options: unknown,
  ): Promise<{ assessmentToken: string }>
  bindAssessmentTokenToSession(
    token: string,
    sessionToken: string,
    lessonId?: string,
    userToken?: string,
  ): Promise<unknown>
  pauseAssessment(token: string): Promise<unknown>
  resumeAssessment(token: string): Promise<unknown>
  stopAssessment(token: string): Promise<unknown>
  getAssessmentResults(token: string): Promise<{ students?: { studentId: string; hasCompleted?: boolean }[] }[]>
}

/** What runs in a session comes in pieces of code of its own: a page that only shows who is there needs neither. */
export const activityServices: { polls: () => Promise<Polls>; deliveries: () => Promise<Deliveries> } = {
  polls: async () => (await import('../polls/service/PollService.ts')).PollService,
  deliveries: async () => (await import('#assessment/services/AssessmentDeliveryService.ts')).AssessmentDeliveryService,
}
