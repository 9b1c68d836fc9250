import { generateHouseId } from '#foundation/users/houseIds.ts'
import { dropOldWork } from '#foundation/utils/dropOldWork.ts'
import type { Answer } from '#question-types/rules/Answer.ts'
import { Drafts, isBegun } from '../assessment/Drafts.ts'

const KEY = 'poll-drafts/'
/** What is being written, beside the answers that go by their ids. */
const BEGUN = 'begun'

export type WrittenAnswer = Answer & {
  /** An older tab that wakes up hands it in under the same one, so that it counts once. */
  id?: string
  /** When it was last changed. */
  writtenAt?: number
  /** The page had lost the school then, so it can't just have missed the poll's end. */
  isOffline?: boolean
  /** The learner hasn't submitted it: it is handed in as it stands when the poll ends. */
  isDraft?: boolean
}

export type SentAnswer = WrittenAnswer & {
  id: string
  submittedAt?: number
}

/** What a learner writes and sends in a poll. It outlasts the page, which phones load again when they need room. */
export class PollDrafts {
  /** As this page has found it. */
  readonly begun: WrittenAnswer | undefined
  private readonly drafts: Drafts

  constructor(poll: { id?: string }, learner = '') {
    this.drafts = new Drafts(`${poll.id}/${learner}`, KEY)
    this.begun = this.drafts.get(BEGUN)?.answer
  }

  keepBegun(answer: WrittenAnswer): void {
    if (isBegun(answer)) this.drafts.keep(BEGUN, { answer, responseTime: 0 })
    else this.drafts.drop(BEGUN)
  }

  keepSent(answer: SentAnswer): void {
    this.drafts.drop(BEGUN)
    this.drafts.keep(answer.id, { answer, responseTime: 0, attemptId: answer.id })
  }

  /** The poll has ended while there was no page to do so. */
  handInBegun(): void {
    if (this.begun?.isDraft) this.keepSent({ id: generateHouseId(), ...this.begun })
  }

  /** The school has taken it. */
  drop({ id }: SentAnswer): void {
    this.drafts.drop(id)
  }

  /** The school has refused it, so it is being written again, unless something newer is. */
  giveBack(answer: SentAnswer): void {
    this.drop(answer)
    if (!this.drafts.get(BEGUN)) this.keepBegun({ ...answer, isDraft: false })
  }

  /** An earlier page has left something that the school is to have. */
  get isLeft(): boolean {
    return this.drafts.hasSubmitted || Boolean(this.begun?.isDraft)
  }

  /** Those of an earlier page that the school doesn't have. */
  findUnsent(stored: readonly { id?: string }[] = []): SentAnswer[] {
    for (const { id = '' } of stored) this.drafts.drop(id)
    return this.drafts.all.flatMap(([, { answer, attemptId }]) => (attemptId ? { ...answer, id: attemptId } : []))
  }
}

/** The polls in which a learner has written something for the school that it hasn't confirmed. */
export function listLeftPolls(learner = ''): string[] {
  return listPolls().flatMap(([id, who]) => (who === learner && new PollDrafts({ id }, who).isLeft ? id : []))
}

/**
 * For the poll that has come. It is the only one that this learner can still answer; what they have sent in others is kept
 * until its fate is told.
 */
export function openPollDrafts(poll: { id?: string }, learner = ''): PollDrafts {
  const kept = [String(poll.id), ...listLeftPolls(learner)]
  for (const [id, who] of listPolls()) {
    if (who === learner && !kept.includes(id)) localStorage.removeItem(`${KEY}${id}/${who}`)
  }
  dropOldWork(KEY)
  return new PollDrafts(poll, learner)
}

function listPolls(): [pollId: string, learner: string][] {
  const names = Object.keys(localStorage).flatMap((key) => (key.startsWith(KEY) ? key.slice(KEY.length) : []))
  return names.map((name) => [name.slice(0, name.indexOf('/')), name.slice(name.indexOf('/') + 1)])
}
