/*
 * Builds the messages about a poll's course, from its start to the list of those who haven't
 * answered. Pausing and resuming also serve an assessment: `nameActivity` reduces whichever runs
 * to its id, its session and its mode.
 */
import { MessageFactory } from '#foundation/collab/MessageFactory.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { SESSION_MESSAGE_TYPES as TYPES } from '#tenant-server/contract/sessions.ts'

const { POLL, ASSESSMENT } = CONSTANTS.QUESTION_SET_MODE

type Activity = { id?: string; sessionToken?: string } | null | undefined

class PollMessages extends MessageFactory {
  readonly TYPES = TYPES

  pollStart(poll: object) {
    return this.createMessage(TYPES.QUESTION_START, poll)
  }

  pollStop(poll?: Activity) {
    // Without a poll the message is made all the same, with both fields undefined.
    return this.createMessage(TYPES.POLL_STOP, { id: poll?.id, sessionToken: poll?.sessionToken }, true)
  }

  pauseSession(poll?: Activity, assessment?: Activity) {
    return this.createMessage(TYPES.SESSION_PAUSE, nameActivity(poll, assessment), true)
  }

  resumeSession(poll?: Activity, assessment?: Activity) {
    return this.createMessage(TYPES.SESSION_RESUME, nameActivity(poll, assessment), true)
  }

  unrespondedUsers(record: object) {
    return this.createMessage(TYPES.POLL_UNRESPONDED_USERS, record, true)
  }
}

export const PollMessageFactory = new PollMessages()

/**
 * The poll wins if both are given. With neither, id and token are undefined and the mode is still
 * that of an assessment.
 */
function nameActivity(poll: Activity, assessment: Activity) {
  const { id, sessionToken } = poll ?? assessment ?? {}
  return { id, sessionToken, questionSetMode: poll ? POLL : ASSESSMENT }
}
