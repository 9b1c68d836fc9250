/*
 * Builds the messages of a class session and is the one factory its callers need for them. Whole
 * cards and pauses are handed on to factories of their own, while the rest are made here from a
 * type and a plain record. Nothing is sent from here: a caller such as `shareCard` passes the
 * result to a service or transmitter.
 */
import { MessageFactory } from '#foundation/collab/MessageFactory.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { SESSION_ACTIONS, SESSION_MESSAGE_TYPES as TYPES } from '#tenant-server/contract/sessions.ts'
import { SessionUserToken } from '../SessionUserToken.ts'
import { CardShareMessageFactory } from './CardShareMessageFactory.ts'
import { type PauseOptions, PauseResumeMessageFactory } from './PauseResumeMessageFactory.ts'

export interface Device {
  userId?: string
  userName?: string
  deviceId: string
  deviceType: string
}

class ClassSessionMessages extends MessageFactory {
  readonly TYPES = TYPES
  readonly ACTIONS = SESSION_ACTIONS

  heavy() {
    return CardShareMessageFactory.heavy()
  }

  /** The whole card, or only its id, by which learners fetch it. */
  showCard(card: NewCard | string) {
    if (typeof card === 'object') return CardShareMessageFactory.showCard(card)
    // Both forms go out under the same type, so `slim` is what marks a card that has still to be
    // fetched.
    return this.createMessage(TYPES.SHOW_CARD, { id: card, slim: true })
  }

  pauseSession(options: PauseOptions) {
    return PauseResumeMessageFactory.pauseSession(options)
  }

  resumeSession(options: PauseOptions) {
    return PauseResumeMessageFactory.resumeSession(options)
  }

  questionResponse({ data }: { data: object }, sender?: string, compress = true) {
    // An empty `sender` isn't replaced, and then no `from` is added. A token that is found wins
    // over a `from` within `data`.
    const from = sender ?? SessionUserToken.userToken
    return this.createMessage(TYPES.QUESTION_RESPONSE, from ? { ...data, from } : data, compress)
  }

  deviceJoin({ userId, userName, deviceId, deviceType }: Device) {
    const from = SessionUserToken.userToken
    return this.createMessage(TYPES.DEVICE_JOIN, { from, userName, userId, deviceId, deviceType }, true)
  }

  /**
   * Unlike in the methods above, a missing `from` isn't filled in from the page's own token.
   */
  getScriboraqQuestion(questionNumber: number, from: string | undefined) {
    return this.createMessage(TYPES.QUESTION_GET, { questionNumber, from }, true)
  }

  assessmentStart(record: { assessmentToken: string }) {
    return this.createMessage(TYPES.ASSESSMENT_START, record)
  }
}

export const ClassSessionMessageFactory = new ClassSessionMessages()
