/*
 * Turns messages from the session's channels into changes of a SessionState, by looking up a
 * handler for the message's type. Starts and stops go through beginActivity and endActivity, which
 * finish the answer flow before they swap the activity it writes into. Answers go through
 * takeResponse, which decides between that flow, lateAnswers and dropping them. What concerns the
 * owner rather than the state leaves through the functions of the Hearing passed in.
 */
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { isLegacyPoll, SESSION_MESSAGE_TYPES as TYPES } from '#tenant-server/contract/sessions.ts'
import { lateAnswers } from '../../polls/service/lateAnswers.ts'
import { activityServices } from '../activityServices.ts'
import { ClassroomSessionService } from '../ClassroomSessionService.ts'
import { readPresenceToken, type SessionMessage } from '../messages/SessionMessage.ts'
import {
  type QuestionResponse,
  QuestionResponseSchema,
  type QuestionSession,
  QuestionSessionSchema,
} from '../sessionRecords.ts'
import { findLessonPolls } from './loadSessionActivity.ts'
import type { SessionState } from './SessionState.ts'
import { isAssessment, withLetters } from './sessionActivity.ts'

const { POLL } = CONSTANTS.QUESTION_SET_MODE
const { STARTED, PAUSED, RESUMED } = CONSTANTS.POLL_STATUS

/** What the manager's owner hears of, beside the state. */
export interface SessionListeners {
  onUsersUpdated?: () => unknown
  onStudentDidFinish?: (studentId: string) => unknown
  onStudentResponse?: (response: SessionMessage['data']) => unknown
  onCurrentQuestion?: (data: SessionMessage['data']) => unknown
}

/**
 * Handlers destructure tell, refreshStudents and end and call them bare, so whoever builds this
 * must supply functions that don't rely on `this`.
 */
export interface Hearing {
  session: SessionState
  tell<Name extends keyof SessionListeners>(name: Name, ...values: Parameters<Required<SessionListeners>[Name]>): void
  /** Doesn't hold up the messages behind. */
  refreshStudents(): void
  /** Nothing waits for what is read, least of all the poll's stop. It is taken in when its turn comes. */
  readAside<Result>(read: () => Promise<Result>, take: (result: Result) => void): void
  end(isTaughtOn?: boolean): void
}

type Handler = (hearing: Hearing, message: SessionMessage) => unknown

const HANDLERS: Record<string, Handler> = {
  [TYPES.USERS_UPDATED]: ({ tell, refreshStudents }) => {
    refreshStudents()
    tell('onUsersUpdated')
  },
  [TYPES.GROUPS_UPDATED]: async ({ session }) =>
    session.change({ sectionInfo: await ClassroomSessionService.getSection() }),
  [TYPES.SESSION_SYNC]: ({ session }, { data }) => session.takeRecord(data),
  [TYPES.QUESTION_START]: hearPollStart,
  [TYPES.ASSESSMENT_START]: ({ session }, { data }) => beginActivity(session, data),
  // Both start messages lead to beginActivity, which merges a second one for the same assessment
  // into the first.
  [TYPES.ASSESSMENT_STARTED]: ({ session }, { data }) => beginActivity(session, data),
  [TYPES.END_STUDENT_ASSESSMENT]: hearStudentFinish,
  [TYPES.SESSION_PAUSE]: ({ session }) => notePause(session, true),
  [TYPES.SESSION_RESUME]: ({ session }) => notePause(session, false),
  [TYPES.POLL_STOP]: ({ session }, { data }) => endActivity(session, data?.id),
  // No id is passed here, so this stops whatever is current, whereas POLL_STOP may name a poll and
  // then be ignored as late.
  [TYPES.QUESTION_STOP]: ({ session }) => endActivity(session),
  [TYPES.ASSESSMENT_STOP]: ({ session }) => endActivity(session),
  [TYPES.ASSESSMENT_END]: ({ session }) => endActivity(session),
  [TYPES.SESSION_DISCONNECT]: ({ end }, { data }) => end(data?.isTaughtOn),
  [TYPES.QUESTION_RESPONSE]: hearResponse,
  [TYPES.STUDENT_RESPONSE]: ({ tell }, { data }) => tell('onStudentResponse', data),
  [TYPES.CURRENT_QUESTION]: ({ tell }, { data }) => tell('onCurrentQuestion', data),
}

/** Turns one message of the session's channels into changes of the presenter's state. */
export async function hearSession(hearing: Hearing, message: SessionMessage): Promise<void> {
  if (message.type) {
    // A sync can carry another event in data.action: with QUESTION_START there it runs
    // hearPollStart, and without an action it reaches takeRecord. message.type itself stays
    // SESSION_SYNC, which hearPollStart can tell apart.
    const type = (message.type === TYPES.SESSION_SYNC && message.data?.action) || message.type
    // The own-property test passes over unknown types and inherited names such as toString.
    if (Object.hasOwn(HANDLERS, type)) await HANDLERS[type]?.(hearing, message)
  } else if (readPresenceToken(message)) hearing.refreshStudents()
}

/** One start is told in several messages, each with a part of the record. */
export function beginActivity(session: SessionState, record: QuestionSession): void {
  // The flow's callback writes into whichever activity is current, so it is finished before that
  // changes.
  session.answers.finish()
  const known = session.state.sessionActivity
  const started: QuestionSession = QuestionSessionSchema.optimize(record)
  const isSame =
    known && (isAssessment(started) ? known.assessmentToken === started.assessmentToken : known.id === started.id)
  // Later spreads win, so for the same activity what is known stays and the message only adds
  // fields the known record lacks. If p1 is paused with 3 responses and another start for p1
  // arrives, it remains paused with its 3, while a start for p2 takes nothing from p1.
  const sessionActivity = { status: STARTED, assessmentTokenStatus: STARTED, ...started, ...(isSame && known) }
  session.change({ sessionActivity, assessmentToken: started.assessmentToken })
  session.setActivityInProgress(true)
}

/** A stop that names an earlier poll is late, and must not end the next one. */
export async function endActivity(session: SessionState, pollId?: string): Promise<void> {
  const activity = session.state.sessionActivity
  if (!activity || (pollId && pollId !== activity.id)) return
  session.answers.finish()
  // Cleared before the first await, so a repeated stop finds no activity and returns at the guard.
  // The lastAssessmentToken that change noted while an assessment ran is kept.
  session.change({ sessionActivity: null, assessmentToken: undefined })
  session.setActivityInProgress(false)
  const polls = await activityServices.polls()
  polls.stopMasterPoll()
  if (session.state.pollHistory?.length) return
  session.change({ pollHistory: await findLessonPolls(polls, session.state) })
}

export function notePause(session: SessionState, paused: boolean): void {
  const activity = session.state.sessionActivity
  session.change({ paused, sessionActivity: activity && { ...activity, status: paused ? PAUSED : RESUMED } })
}

async function hearPollStart({ session }: Hearing, { type, data }: SessionMessage): Promise<void> {
  const polls = await activityServices.polls()
  const { alphaUpper, separator } = lang.core.activity.options
  const poll = withLetters(isLegacyPoll(data) ? data : await polls.findPollById(data.id), alphaUpper.split(separator))
  // Compared before beginActivity, which makes the ids equal. A repeated start doesn't join again,
  // nor does one that came as the action of a sync.
  if (type === TYPES.QUESTION_START && session.state.sessionActivity?.id !== poll.id) polls.joinMasterPoll(poll)
  beginActivity(session, poll)
  polls.updatePollRecord(poll)
}

/** A drawing is only announced. If it is long, whoever looks at it reads it. */
function hearResponse(hearing: Hearing, { data }: SessionMessage): void {
  const take = (record?: QuestionResponse) => takeResponse(hearing, record)
  if (isLegacyPoll(data)) take(data?.response?.data ?? data)
  else
    hearing.readAside(async () => {
      const polls = await activityServices.polls()
      return polls.findPollResponse(data.id, QUESTION_TYPES.CREATIVE_RESPONSE.id, true)
    }, take)
}

/** An answer goes only to the running poll, and only when it names no other. */
function takeResponse({ session }: Hearing, record?: QuestionResponse): void {
  const poll = session.state.sessionActivity
  if (!record || (poll && isAssessment(poll))) return
  const response = QuestionResponseSchema.optimize({ ...record, questionSetMode: record.questionSetMode ?? POLL })
  if (response.questionSetMode?.toLowerCase() !== 'poll') return
  // With poll p1 running, an answer for p1 or without an activityId goes on to the flow, while one
  // for p2 is published as late. With nothing running, every answer that gets this far is late.
  if (!poll || (response.activityId ?? poll.id) !== poll.id) {
    lateAnswers.publish(response)
    return
  }
  session.answers.add(response)
}

/** A phone that was away finishes an assessment that has been stopped since, while something else runs. */
function hearStudentFinish({ session, tell }: Hearing, { data }: SessionMessage): void {
  const { studentId, assessmentToken } = data
  if (session.state.sessionActivity?.assessmentToken !== assessmentToken) return
  // The identifier alone is enough: for an assessment, withUnresponded matches it against
  // sourceSystemUserId and takes the student off the waiting list.
  session.answers.add({ userIdentifier: studentId })
  tell('onStudentDidFinish', studentId)
}
