import { makeAutoObservable, observableRef } from 'mobx'
import { reconnectedWithin } from '#foundation/collab/reconnectedWithin.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError, showNotice } from '#foundation/notices/showNotice.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { dropOldWork } from '#foundation/utils/dropOldWork.ts'
import { LegacyStorageHelper as storage } from '#foundation/utils/StorageHelper.ts'
import { isConnectionFailure, isSessionGone } from '#presenter/session/sessionFailures.ts'
import type { QuestionSession } from '#presenter/session/sessionRecords.ts'
import type { Answer } from '#question-types/rules/Answer.ts'
import { POLL_REFUSALS } from '#tenant-server/contract/polls.ts'
import { LearnerPollService, type Place } from '../session/LearnerPollService.ts'
import { describePollRefusal } from './describePollRefusal.ts'
import { isBegun } from './isBegun.ts'

const KEY = 'poll-drafts/'
/** Milliseconds until an answer that hasn't got through goes out again, if the connection isn't back before. */
const PATIENCE = 3000

/** Who writes, at the place for which alone it counts. */
interface Writer extends Place {
  userName: string
}

/** An answer that was submitted, and what the school has said of it. */
export interface GivenAnswer {
  id: string
  answer: Answer
  /** A drawing in progress, which the end of the poll has handed in. */
  isDraft?: boolean
  state: 'sending' | 'stored' | 'refused'
  refusal?: string
}

/** What waits in the browser, also for the next page: phones load one again when they need room. */
interface Kept {
  pollId: string
  writer: Writer
  written?: Answer
  sending: GivenAnswer[]
}

/** What a learner writes and gives in one poll. It outlives the poll's view. */
export class PollAnswers {
  given: readonly GivenAnswer[] = []
  /** The answer whose fate is told, until something else stands in the field. */
  toldId: string | undefined = undefined
  /** The refused one that stands in the field again. */
  returnedId: string | undefined = undefined
  /** What stands in the field, and only submitting sends. */
  written: Answer | undefined
  readonly pollId: string
  readonly writer: Writer
  private isOver = false
  private isSending = false

  constructor(pollId: string, writer: Writer, { written, sending = [] }: Partial<Kept> = {}) {
    this.pollId = pollId
    this.writer = writer
    this.written = written
    this.given = sending
    makeAutoObservable<this, 'isOver' | 'isSending'>(this, {
      given: observableRef,
      written: false,
      isOver: false,
      isSending: false,
    })
    void this.send()
  }

  /** The poll is on the screen, with what the school has of this learner. */
  open(stored: readonly GivenAnswer[]): void {
    const ids = new Set(this.given.map(({ id }) => id))
    this.given = [...stored.filter(({ id }) => !ids.has(id)), ...this.given]
    this.toldId = this.written ? undefined : this.given.at(-1)?.id
  }

  write(answer: Answer, isValid: boolean): void {
    this.written = isValid || isBegun(answer) ? answer : undefined
    if (this.written || answer.typed?.trim()) this.toldId = undefined
    this.keep()
  }

  submit(answer: Answer, isDraft = false): void {
    const id = generateHouseId()
    this.written = undefined
    this.toldId = id
    this.given = [...this.given, { id, answer, isDraft, state: 'sending' }]
    this.keep()
    void this.send()
  }

  /** Hands in a drawing in progress of whoever has given none. What else wasn't submitted counts for nothing. */
  end(): void {
    this.isOver = true
    const { written } = this
    this.written = undefined
    if (written?.jsonAnswer && this.given.every(({ state }) => state === 'refused')) this.submit(written, true)
    else this.keep()
  }

  /** One after the other, each until the school has stored or refused it. */
  private async send(): Promise<void> {
    if (this.isSending) return
    this.isSending = true
    for (let next = this.findNext(); next; next = this.findNext()) {
      try {
        await sendAnswer(this.pollId, this.writer, next)
        this.settle({ ...next, state: 'stored' })
      } catch (reason) {
        if (isConnectionFailure(reason) || reason === POLL_REFUSALS.paused) {
          await reconnectedWithin(PATIENCE)
          continue
        }
        // A page that was away learns it here first, and closes the question before anybody has read why.
        this.isOver ||= reason === POLL_REFUSALS.stopped || isSessionGone(reason)
        this.settle({ ...next, state: 'refused', refusal: describePollRefusal(reason) })
      }
    }
    this.isSending = false
  }

  private findNext(): GivenAnswer | undefined {
    return this.given.find(({ state }) => state === 'sending')
  }

  private settle(settled: GivenAnswer): void {
    const { id, answer, refusal } = settled
    this.given = this.given.map((one) => (one.id === id ? settled : one))
    if (refusal && !this.isOver) {
      this.toldId = id
      if (!this.written) Object.assign(this, { written: answer, returnedId: id })
    }
    this.keep()
    if (!this.isOver) return
    if (refusal) showError(refusal)
    else showNotice({ type: 'success', text: lang.assessment.submittedLbl })
  }

  private keep(): void {
    const { pollId, writer, written } = this
    const key = keyOf(pollId, writer.userToken)
    const sending = this.given.filter(({ state }) => state === 'sending')
    if (written || sending.length > 0) storage.setValue(key, { pollId, writer, written, sending } satisfies Kept)
    else storage.removeValue(key)
  }
}

const keyOf = (pollId: string, userToken: string) => `${KEY}${pollId}/${userToken}`

/** Those of the polls that may still run. */
const known = new Map<string, PollAnswers>()

/** For the poll that is on the screen. */
export function openPollAnswers({ id = '', responses = [] }: QuestionSession, writer: Writer): PollAnswers {
  const key = keyOf(id, writer.userToken)
  const answers = known.get(key) ?? new PollAnswers(id, writer)
  known.set(key, answers)
  answers.open(responses.map(toGiven))
  return answers
}

/** Goes on with what an earlier page has left at a place. */
export function resumePolls(userToken: string): void {
  dropOldWork(KEY)
  for (const key of Object.keys(localStorage)) {
    if (!key.startsWith(KEY) || !key.endsWith(`/${userToken}`) || known.has(key)) continue
    const kept = storage.getValue<Kept>(key)
    if (kept?.writer) known.set(key, new PollAnswers(kept.pollId, kept.writer, kept))
  }
}

/** Whichever poll of these places isn't on the screen has ended. */
export function endPolls(userTokens: ReadonlySet<string>, pollOnScreen?: string): void {
  for (const [key, answers] of known) {
    if (!userTokens.has(answers.writer.userToken) || answers.pollId === pollOnScreen) continue
    known.delete(key)
    answers.end()
  }
}

function toGiven({ id = '', answer, jsonAnswer, optionAnswers }: NonNullable<QuestionSession['responses']>[number]) {
  const chosen = optionAnswers?.map(({ activityOptionId = '' }) => ({ activityOptionId }))
  return { id, answer: { answer, jsonAnswer, optionAnswers: chosen }, state: 'stored' } satisfies GivenAnswer
}

function sendAnswer(pollId: string, writer: Writer, { id, answer, isDraft }: GivenAnswer): Promise<unknown> {
  const { userToken: userIdentifier, userName } = writer
  const sender = { userIdentifier, userName, questionSetMode: CONSTANTS.QUESTION_SET_MODE.POLL }
  return LearnerPollService.submitPollResponse(writer, { ...answer, id, isDraft, activityId: pollId, ...sender })
}
