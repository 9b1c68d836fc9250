import { DRAFTS_KEY } from '#classes/learner/page/leftDrafts.ts'
import { isBegun } from '#classes/learner/poll/isBegun.ts'
import { LegacyStorageHelper as storage } from '#foundation/utils/StorageHelper.ts'
import type { Answer } from '#question-types/rules/Answer.ts'
import type { QuestionSetEntry } from '#tenant-server/contract/assessmentEngine.ts'

export interface Draft {
  answer: Answer
  /** Milliseconds spent on it. */
  responseTime: number
  /** It has been handed in under this id, and the school hasn't confirmed it yet. */
  attemptId?: string
  /** The submitted answer that its writer had before them; null if there was none. */
  basedOn?: string | null
  /** The student has begun anew if the assessment has another one now. */
  round?: string
  /** The question takes it. */
  isWhole?: boolean
}

/**
 * What a student is writing, by question. It stays in the browser until the school has it, and another window of the
 * student's may write or hand in some of it meanwhile.
 */
export class Drafts {
  private readonly key: string

  constructor(studentAssessmentToken: string, kind = DRAFTS_KEY) {
    this.key = kind + studentAssessmentToken
  }

  get all(): [questionId: string, draft: Draft][] {
    return Object.entries(this.read())
  }

  /** Something was handed in, and the school hasn't confirmed it. */
  get hasSubmitted(): boolean {
    return this.all.some(([, { attemptId }]) => attemptId)
  }

  get(questionId: string): Draft | undefined {
    return this.read()[questionId]
  }

  /**
   * The list as its student reads it: what was begun is no gap, as it counts in the end. A changed answer that its
   * question doesn't take, such as a text that is too long, is one until it is mended.
   */
  fillIn(questionSet: QuestionSetEntry[]): QuestionSetEntry[] {
    const drafts = this.read()
    return questionSet.map((entry) => {
      const draft = drafts[entry.questionId]
      if (!draft || !hasBegun(draft)) return entry
      if (!entry.questionStatus) return { ...entry, skipped: false, questionStatus: 'ANSWERED' }
      const isChanging = entry.numberOfRetriesRemaining > 0 && !isOvertaken(draft, entry)
      return isChanging && draft.isWhole === false ? { ...entry, questionStatus: undefined } : entry
    })
  }

  keep(questionId: string, draft: Draft): void {
    storage.setValue(this.key, { ...this.read(), [questionId]: draft })
  }

  drop(questionId: string): void {
    const { [questionId]: dropped, ...others } = this.read()
    if (Object.keys(others).length === 0) this.clear()
    else if (dropped) storage.setValue(this.key, others)
  }

  clear(): void {
    storage.removeValue(this.key)
  }

  private read(): Record<string, Draft> {
    return storage.getValue(this.key) ?? {}
  }
}

/** Since it was begun, the student has answered the question elsewhere. */
export function isOvertaken({ attemptId, basedOn }: Draft, submitted: { attemptId?: string } = {}): boolean {
  return !attemptId && basedOn !== undefined && submitted.attemptId !== undefined && basedOn !== submitted.attemptId
}

/** What a question takes is an answer, though it may look empty: some ask for a tag, such as <br>. */
export function hasBegun({ answer, isWhole }: Draft): boolean {
  return (isWhole === true && answer.answer?.trim() !== '') || isBegun(answer)
}
