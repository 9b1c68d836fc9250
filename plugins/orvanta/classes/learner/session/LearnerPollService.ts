import { FetchClient } from '#foundation/rest/FetchClient.ts'
import type { QuestionSession } from '#presenter/session/sessionRecords.ts'
import { isLegacyPoll } from '#tenant-server/contract/sessions.ts'
import { LearnerSessionManager } from './LearnerSessionManager.ts'

const IN_CLASS = { care: 'repeated' } as const

/** What of a poll doesn't travel on the event bus. */
export const LearnerPollService = {
  isLegacyPoll,

  async findPollById(id: string, userToken = LearnerSessionManager.userToken): Promise<QuestionSession> {
    return (await FetchClient.post<QuestionSession>('/poll/findPollQuestion', { id, userToken }, IN_CLASS)).data!
  },

  submitPollResponse(address: string, headers: object, pollQuestionResponse: unknown) {
    const path = `/poll/sendPollResponse?address=${encodeURIComponent(address)}`
    return FetchClient.post(path, { headers: { headers }, pollQuestionResponse }, IN_CLASS)
  },
}
