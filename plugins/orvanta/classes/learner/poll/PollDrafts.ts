import type { Answer } from '#question-types/rules/Answer.ts'
import { Drafts, isBegun } from '../assessment/Drafts.ts'

const KEY = 'poll-drafts/'
/** What is being written, beside the answers that go by their ids. */
const BEGUN = 'begun'

export type SentAnswer = Answer & { id: string }

/** What a learner writes and sends in a poll. It outlasts the page, which phones load again when they need room. */
export class PollDrafts {
  /** As this page has found it. */
  readonly begun: Answer | undefined
  private readonly drafts: Drafts

  constructor(poll: { id?: string }, learner = '') {
    const name = `${poll.id}/${learner}`
    forgetOthers(KEY + name)
    this.drafts = new Drafts(name, KEY)
    this.begun = this.drafts.get(BEGUN)?.answer
  }

  keepBegun(answer: Answer): void {
    if (isBegun(answer)) this.drafts.keep(BEGUN, { answer, responseTime: 0 })
    else this.drafts.drop(BEGUN)
  }

  keepSent(answer: SentAnswer): void {
    this.drafts.drop(BEGUN)
    this.drafts.keep(answer.id, { answer, responseTime: 0, attemptId: answer.id })
  }

  /** The school has taken it. */
  drop({ id }: SentAnswer): void {
    this.drafts.drop(id)
  }

  /** The school has refused it, so it is being written again, unless something newer is. */
  giveBack(answer: SentAnswer): void {
    this.drop(answer)
    if (!this.drafts.get(BEGUN)) this.keepBegun(answer)
  }

  /** Those of an earlier page that the school doesn't have. */
  findUnsent(stored: readonly { id?: string }[] = []): SentAnswer[] {
    for (const { id = '' } of stored) this.drafts.drop(id)
    return this.drafts.all.flatMap(([, { answer, attemptId }]) => (attemptId ? { ...answer, id: attemptId } : []))
  }
}

/** Only the latest poll can still be answered. */
function forgetOthers(own: string): void {
  for (const key of Object.keys(localStorage)) if (key.startsWith(KEY) && key !== own) localStorage.removeItem(key)
}
