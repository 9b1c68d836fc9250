import { build, type Carries, IdSchema, type RecordOf } from '#foundation/records/Schema.ts'
import { BaseSchema } from '#foundation/records/SharedSchemas.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import type { ConnectedUser, SectionInfo } from '#tenant-server/contract/sessions.ts'
import type { PollOption } from '../polls/service/pollOptions.ts'

/** A card passes as it came: a student's drawing must lose nothing on its way to the board. */
const Card = Object as Carries<NewCard>

export const SessionSchema = build({
  assessmentId: String,
  assessmentName: String,
  assessmentToken: String,
  bluePrintLessonId: String,
  bluePrintLessonName: String,
  focusedCardId: String,
  /** The assessment is presented as part of a lesson. */
  isLBA: Boolean,
  /** A poll runs. */
  isPolling: Boolean,
  lastMessageTimeStamp: Number,
  sectionId: String,
  sectionName: String,
  sessionCode: String,
  sessionToken: String,
  sessionTrackerId: String,
  sourceSystem: String,
  tempLessonId: String,
})

/** `sessionState` is "PAUSE" or "RESUME" once the class has been paused. */
export const ClassSessionSchema = build(BaseSchema.extend(SessionSchema, { sessionState: String }))

const OptionAnswerSchema = build({ id: String, activityOptionId: String, letter: String })

/** One student's answer to a poll, or the mark that a student has finished an assessment. */
export const QuestionResponseSchema = build({
  activityOptionId: String,
  id: String,
  studentAssessmentToken: String,
  studentId: String,
  questionId: String,
  retryCount: Number,
  incorrectCount: Number,
  /** Milliseconds from the poll's start. */
  responseTime: Number,
  responseStatus: { type: String, map: 'activityResponseStatus', default: 'NOT_ATTEMPTED' },
  answer: String,
  letter: String,
  jsonAnswer: Card,
  optionAnswers: [OptionAnswerSchema],
  score: Number,
  requestedScore: Number,
  totalScore: Number,
  struggleFactor: { type: Number, default: 0 },
  struggling: Boolean,
  scoreStatus: { type: String, map: 'activityScoreStatus' },
  answers: [Object],
  questionSetMode: String,
  activityId: String,
  instructions: String,
  card: Card,
  lessonId: String,
  cardId: String,
  startTime: Number,
  status: String,
  sessionToken: String,
  assessmentTokenStatus: String,
  assessmentToken: String,
  assessmentId: String,
  assessmentSectionId: String,
  userName: String,
  /** The student's user token in a poll, the student's id in an assessment. */
  userIdentifier: String,
  /** The sender's user token, or a handset's device id. */
  from: String,
})

/** A poll, or the running question set of an assessment. */
export const QuestionSessionSchema = build({
  activityOptions: [Object as Carries<PollOption>],
  activityType: IdSchema,
  card: Card,
  cardId: String,
  id: String,
  instructions: String,
  lessonId: String,
  questionSetMode: String,
  sessionToken: String,
  startTime: Number,
  stopTime: Number,
  status: String,
  assessmentTokenStatus: String,
  assessmentToken: String,
  assessmentId: String,
  assessmentSectionId: String,
  responses: [QuestionResponseSchema],
  /** Never read from outside: whoever holds the record works it out. */
  unrespondedUsers: build({}),
})

const GroupSchema = build({ id: String, name: String, students: [IdSchema] })

const SectionInfoSchema = build({
  description: String,
  grouping: [build({ groups: [GroupSchema], id: String, name: String })],
  id: String,
  roster: [build({ id: String, firstname: String, middlename: String, lastname: String })],
  title: String,
})

const ConnectedStudentSchema = build({
  deviceName: String,
  deviceType: String,
  mode: String,
  sourceSystemUserId: String,
  userId: String,
  userName: String,
  userToken: String,
})

export const PresenterSessionSchema = build(
  SessionSchema.extend({
    mode: Number,
    userToken: String,
    lessonId: String,
    sectionInfo: SectionInfoSchema,
    activityInProgress: Boolean,
    rosterType: String,
    sessionActivity: QuestionSessionSchema,
    connectedStudents: [ConnectedStudentSchema],
    pollHistory: [QuestionSessionSchema],
    assessmentHistory: Boolean,
  }),
)

export type SessionRecord = Partial<RecordOf<typeof SessionSchema>> & { sessionState?: string }
export type QuestionResponse = Partial<RecordOf<typeof QuestionResponseSchema>>

export type QuestionSession = Partial<
  Omit<RecordOf<typeof QuestionSessionSchema>, 'responses' | 'unrespondedUsers'>
> & {
  responses?: QuestionResponse[]
  /** By user token. */
  unrespondedUsers?: Record<string, ConnectedUser>
}

export type PresenterSessionState = Partial<
  Omit<RecordOf<typeof PresenterSessionSchema>, 'sessionActivity' | 'connectedStudents' | 'pollHistory' | 'sectionInfo'>
> & {
  sectionInfo?: SectionInfo
  sessionActivity?: QuestionSession | null
  connectedStudents?: ConnectedUser[]
  pollHistory?: QuestionSession[]
  paused?: boolean
  /** Of the last assessment that this page has seen running, also once it has ended. */
  lastAssessmentToken?: string
  /** What the page presents, and that lesson's assessment. */
  lesson?: { id: string }
  assessment?: { id: string }
}
