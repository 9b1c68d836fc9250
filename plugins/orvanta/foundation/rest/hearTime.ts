import { SCHOOL_TIME } from '#tenant-server/contract/paths.ts'
import { noteSchoolTime } from '../utils/schoolTime.ts'

/** Sends a request, and sets the page's clock by the answer. */
export async function hearTime(send: () => Promise<Response>): Promise<Response> {
  const askedAt = Date.now()
  const answer = await send()
  noteSchoolTime(Number(answer.headers.get(SCHOOL_TIME.header)), askedAt)
  return answer
}
