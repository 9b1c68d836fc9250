import type { PollRequest } from './manager/startActivity.ts'

let wished: PollRequest | undefined

/** A poll that was chosen outside the presenter, for the lesson that the class sees. The presenter's page asks it. */
export const WishedPoll = {
  set(request: PollRequest): void {
    wished = request
  },
  take(): PollRequest | undefined {
    const request = wished
    wished = undefined
    return request
  },
}
