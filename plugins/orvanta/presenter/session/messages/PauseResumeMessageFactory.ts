/*
 * Builds the messages that pause and resume a session, both from one body, so that they differ in
 * their type alone.
 */
import { MessageFactory } from '#foundation/collab/MessageFactory.ts'
import { SESSION_MESSAGE_TYPES } from '#tenant-server/contract/sessions.ts'

const { SESSION_PAUSE, SESSION_RESUME } = SESSION_MESSAGE_TYPES

export interface PauseOptions {
  sessionToken?: string
  questionSetMode?: string
  pollId?: string | null
  assessmentId?: string | null
}

class PauseResumeMessages extends MessageFactory {
  readonly TYPES = { SESSION_PAUSE, SESSION_RESUME }

  sessionPauseResume({ type, sessionToken, questionSetMode, pollId, assessmentId }: PauseOptions & { type: string }) {
    // A poll goes before an assessment, and with neither `id` is null: `{ pollId: null,
    // assessmentId: 'A' }` gives 'A'.
    return this.createMessage(type, { id: pollId ?? assessmentId ?? null, sessionToken, questionSetMode })
  }

  pauseSession(options: PauseOptions) {
    // The type comes after the spread, so nothing in `options` can replace it.
    return this.sessionPauseResume({ ...options, type: SESSION_PAUSE })
  }

  resumeSession(options: PauseOptions) {
    return this.sessionPauseResume({ ...options, type: SESSION_RESUME })
  }
}

export const PauseResumeMessageFactory = new PauseResumeMessages()
