import { FetchClient } from '#foundation/rest/FetchClient.ts'
import { ClassSessionMessageFactory } from '#presenter/session/messages/ClassSessionMessageFactory.ts'
import type { QuestionSession } from '#presenter/session/sessionRecords.ts'
import { LearnerSessionManager } from './LearnerSessionManager.ts'

/** Of a learner in a class session. */
export interface Place {
  sessionToken?: string
  userToken: string
}

const IN_CLASS = { care: 'repeated' } as const

/** What of a poll doesn't travel on the event bus. */
export const LearnerPollService = {
  async findPollById(id: string, userToken = LearnerSessionManager.userToken): Promise<QuestionSession> {
    return (await FetchClient.post<QuestionSession>('/poll/findPollQuestion', { id, userToken }, IN_CLASS)).data!
  },

  /** Under its own id, so that one that is sent again counts once, and from the place at which it was written. */
  async submitPollResponse({ sessionToken, userToken }: Place, answer: object): Promise<unknown> {
    const message = await ClassSessionMessageFactory.questionResponse({ data: answer }, userToken, false)
    const { data: pollQuestionResponse, ...headers } = message.getBody()
    const path = `/poll/sendPollResponse?address=${encodeURIComponent(`${sessionToken}.SERVER`)}`
    return FetchClient.post(path, { headers: { headers }, pollQuestionResponse }, IN_CLASS)
  },
}
