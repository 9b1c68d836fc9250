import type { NewCard, NewLesson } from './Lesson.ts'

export interface LessonSection {
  id: string
  activities?: unknown[]
}

type StartPoll = (options?: unknown) => PromiseLike<{ id: string }>

export const POLL_STARTERS = {
  CREATIVE: 'startCreative',
  TRUE_FALSE: 'startTrueFalse',
  YES_NO_OTHER: 'startYesNoOther',
  MULTIPLE_CHOICE: 'startMultipleChoice',
  TEXT: 'startText',
  WORD_SEED: 'startWordSeed',
  NUMBER: 'startNumber',
  SCALE: 'startScale',
} as const

export interface LessonPolls extends Record<(typeof POLL_STARTERS)[keyof typeof POLL_STARTERS], StartPoll> {
  stopPoll(): PromiseLike<unknown>
  setCurrentLessonId(lessonId: string): void
  setCurrentCard(card: NewCard): void
  bindPollCardToSession(cardId: string, lesson?: NewLesson): unknown
}

/** What lessons need of the rooms that are built on them. Each entry loads its module on demand. */
export const laterRooms: {
  findLBASectionsByAssessmentId: (assessmentId: string) => Promise<LessonSection[]>
  loadPollService: () => Promise<LessonPolls>
} = {
  findLBASectionsByAssessmentId: async (id) =>
    (await import('#assessment/services/findLBASectionsByAssessmentId.ts')).findLBASectionsByAssessmentId(id),
  loadPollService: async () => (await import('#presenter/polls/service/PollService.ts')).PollService,
}
