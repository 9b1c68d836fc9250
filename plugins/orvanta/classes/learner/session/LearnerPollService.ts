import { FetchClient } from '#foundation/rest/FetchClient.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import type { QuestionSession } from '#presenter/session/sessionRecords.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { isLegacyPoll } from '#tenant-server/contract/sessions.ts'
import { LearnerSessionManager } from './LearnerSessionManager.ts'

const IN_CLASS = { care: 'repeated' } as const

/** What of a poll doesn't travel on the event bus. */
export const LearnerPollService = {
  isLegacyPoll,

  async findPollById(id: string): Promise<QuestionSession> {
    return (await askAsLearner<QuestionSession>('/poll/findPollQuestion', { id })).data!
  },

  submitPollResponse(address: string, headers: object, pollQuestionResponse: unknown) {
    const path = `/poll/sendPollResponse?address=${encodeURIComponent(address)}`
    return askAsLearner(path, { headers: { headers }, pollQuestionResponse })
  },
}

/** Another tab may have joined a class since, and this browser's cookie is then that one's. */
async function askAsLearner<Data>(path: string, data: object): Promise<RestEnvelope<Data>> {
  const ask = () => FetchClient.post<Data>(path, data, IN_CLASS)
  try {
    return await ask()
  } catch (reason) {
    if (reason !== MESSAGE_KEYS.accessDenied) throw reason
    await LearnerSessionManager.rejoin()
    return ask()
  }
}
