import { makeAutoObservable, observableRef } from 'mobx'
import { Flow } from '#foundation/utils/Flow.ts'
import type { ConnectedUser } from '#tenant-server/contract/sessions.ts'
import {
  type PresenterSessionState,
  type QuestionResponse,
  type SessionRecord,
  SessionSchema,
} from '../sessionRecords.ts'
import { withResponses, withUnresponded } from './sessionActivity.ts'

export type SessionStatus = 'opening' | 'ready' | 'unavailable'

/** What a presenter knows of the session. Every change makes a new record, and screens that read it follow. */
export class SessionState {
  state: PresenterSessionState = {}
  status: SessionStatus = 'opening'
  /** Why there is no session, in words for the teacher. */
  failure = ''
  /** It has ended because a colleague goes on with the class. */
  isTaughtOn = false
  activityInProgress = false
  /** Of a flood of answers each would otherwise have all screens drawn anew. */
  readonly answers = new Flow<QuestionResponse>((responses) => {
    const { sessionActivity } = this.state
    if (sessionActivity) this.change({ sessionActivity: withResponses(sessionActivity, responses) })
  })

  constructor() {
    makeAutoObservable(this, { state: observableRef, answers: false })
  }

  get students(): ConnectedUser[] {
    return this.state.connectedStudents ?? []
  }

  /** Who hasn't answered yet is worked out anew with every change. */
  change(fields: PresenterSessionState): void {
    const state = { ...this.state, ...fields }
    const { sessionActivity: activity, connectedStudents = [] } = state
    if (activity?.assessmentToken) state.lastAssessmentToken = activity.assessmentToken
    this.state = activity ? { ...state, sessionActivity: withUnresponded(activity, connectedStudents) } : state
  }

  /** The server's record replaces all that it speaks of, also what it has no value for any more. */
  takeRecord(record: SessionRecord): void {
    const emptied = Object.fromEntries(Object.keys(SessionSchema.config).map((field) => [field, undefined]))
    const fields = SessionSchema.optimize(record)
    const lessonId = this.state.lesson?.id ?? fields.tempLessonId ?? fields.bluePrintLessonId
    this.change({ ...emptied, ...fields, lessonId, paused: record.sessionState === 'PAUSE' })
  }

  setActivityInProgress(isInProgress: boolean): void {
    this.activityInProgress = isInProgress
  }

  setStatus(status: SessionStatus): void {
    this.status = status
  }

  /** Presenting goes on without a session, and may come back to its class. */
  lose(failure: string, isTaughtOn: boolean): void {
    const { lesson, assessment, sectionId } = this.state
    Object.assign(this, { status: 'unavailable', failure, isTaughtOn, activityInProgress: false })
    this.state = { lesson, assessment, lessonId: lesson?.id, sectionId, sessionCode: '' }
  }
}
