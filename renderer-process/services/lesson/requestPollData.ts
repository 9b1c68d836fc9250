import type { SessionActivity } from '#common/shell/messages.ts'
import { restUrl } from '#common/shell/restUrl.ts'
import { windowUrl } from '#common/shell/windowUrl.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { lightenPicture } from '../../utils/lightenPicture.ts'
import { ajax, readPicture } from '../ajax.ts'
import { convertStudentResponses } from '../convertStudentResponses.ts'
import { SchoolPictures } from '../SchoolPictures.ts'

type PollResponse = NonNullable<SessionActivity['responses']>[number]

/** They may be sent to the class again, with the next poll. */
const pictures = new SchoolPictures(async (address) => lightenPicture(await readPicture(address)))

/**
 * The polls with all their answers but long drawings, in the order of the ids. The pictures of questions and drawn answers come along.
 * One that was deleted, or isn't open to this teacher, says so.
 */
export function requestPollData(pollIds: string[]): Promise<object[]> {
  const tenant = windowUrl.tenantUrl()
  const url = restUrl(tenant, 'lessonSession/findPollById')
  return Promise.all(
    pollIds.map(async (pollId) => {
      const request = ajax.post<SessionActivity>({ url, data: { pollId, shortDrawingsOnly: true } })
      const poll = await request.catch((reason) => {
        if (reason.responseJSON?.errorMsgKeys?.[0] !== MESSAGE_KEYS.accessDenied) throw reason
      })
      return poll ? convertStudentResponses(poll, tenant, pictures) : { id: pollId, isGone: true }
    }),
  )
}

/** One answer, whose drawing was too long to come with its poll. */
export async function requestPollResponse(id: string): Promise<object> {
  const tenant = windowUrl.tenantUrl()
  const response = await ajax.post<PollResponse>({ url: restUrl(tenant, 'poll/findPollResponse'), data: { id } })
  await convertStudentResponses({ responses: [response] }, tenant, pictures)
  return response
}
