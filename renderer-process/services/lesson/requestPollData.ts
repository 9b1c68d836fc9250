import type { SessionActivity } from '../../constants/messages.ts'
import { windowUrl } from '../../utils/windowUrl.ts'
import { ajax, readPicture, restUrl } from '../ajax.ts'
import { convertStudentResponses } from '../convertStudentResponses.ts'

/** The polls with all their answers, in the order of the ids. The pictures of drawn answers come along. */
export function requestPollData(pollIds: string[]): Promise<object[]> {
  const tenant = windowUrl.tenantUrl()
  const url = restUrl(tenant, 'lessonSession/findPollById')
  return Promise.all(
    pollIds.map(async (pollId) => {
      const poll = await ajax.post<SessionActivity>({ url, data: { pollId, latestResponsesOnly: false } })
      return convertStudentResponses(poll, tenant, readPicture)
    }),
  )
}
