/** A record that names it travels by its id. */
export const PRESENTER_VERSION = '5.3.0'

/** The most characters of an answer in words. */
export const LONGEST_POLL_ANSWER = 1000

/** Why a poll doesn't start, or an answer isn't taken. */
export const POLL_REFUSALS = {
  invalidPoll: 'presenter.error.invalidPoll',
  paused: 'learner.poll.refusals.paused',
  stopped: 'learner.poll.refusals.stopped',
  empty: 'learner.poll.refusals.empty',
  tooLong: 'learner.poll.refusals.tooLong',
  tooMany: 'learner.poll.refusals.tooMany',
  notANumber: 'learner.poll.refusals.notANumber',
  invalidAnswer: 'learner.poll.refusals.invalid',
} as const

/** The server's word on an answer that came over the event bus. */
export interface ResponseReceipt {
  id: string
  /** The key of the refusal; none when the answer is stored. */
  refusal?: string
}

/** Somebody who was there and gave no answer. */
export interface SilentUser {
  userToken: string
  userName: string
}
