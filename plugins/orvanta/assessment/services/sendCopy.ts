import { UnansweredRequests } from '#foundation/rest/UnansweredRequests.ts'
import { type Answer, sendRequest } from './sendRequest.ts'

const copies = new UnansweredRequests()

/** Asks for copies. When the answer was lost, another try gets what the first has made. */
export function sendCopy<Data>(path: string, body: object): Answer<Data> {
  return copies.send(body, (request) => sendRequest<Data>(path, request))
}

/** An original has changed, so that the next copy is another one. */
export function forgetCopies(): void {
  copies.forget()
}
