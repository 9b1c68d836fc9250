import { newTempId } from '../model/tempIds.ts'
import { type Answer, sendRequest } from './sendRequest.ts'

/** By request. */
const unanswered = new Map<string, string>()

/** Asks for copies. When the answer was lost, another try gets what the first has made. */
export async function sendCopy<Data>(path: string, body: object): Answer<Data> {
  const request = `${path} ${JSON.stringify(body)}`
  const draftId = unanswered.get(request) ?? newTempId()
  unanswered.set(request, draftId)
  const answer = await sendRequest<Data>(path, { ...body, draftId })
  unanswered.delete(request)
  return answer
}

/** An original has changed, so that the next copy is another one. */
export function forgetCopies(): void {
  unanswered.clear()
}
