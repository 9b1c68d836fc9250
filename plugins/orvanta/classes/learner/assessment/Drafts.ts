import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { LegacyStorageHelper as storage } from '#foundation/utils/StorageHelper.ts'
import { type Answer, chosenIds } from '#question-types/rules/Answer.ts'
import { hasContent } from '#question-types/rules/plainText.ts'
import type { QuestionSetEntry } from '#tenant-server/contract/assessmentEngine.ts'
import { DRAFTS_KEY } from './leftDrafts.ts'

export interface Draft {
  answer: Answer
  /** Milliseconds spent on it. */
  responseTime: number
  /** It has been handed in under this id, and the school hasn't confirmed it yet. */
  attemptId?: string
  /** The question takes it. */
  isWhole?: boolean
}

/** What a student is writing, by question. It stays in the browser until the school has it. */
export class Drafts {
  private readonly key: string
  private readonly drafts: Map<string, Draft>

  constructor(studentAssessmentToken: string, kind = DRAFTS_KEY) {
    this.key = kind + studentAssessmentToken
    this.drafts = new Map(Object.entries(guarded(() => storage.getValue<Record<string, Draft>>(this.key)) ?? {}))
  }

  get all(): [questionId: string, draft: Draft][] {
    return [...this.drafts]
  }

  get(questionId: string): Draft | undefined {
    return this.drafts.get(questionId)
  }

  /** The list as its student reads it: what was begun is no gap, as it counts in the end. */
  fillIn(questionSet: QuestionSetEntry[]): QuestionSetEntry[] {
    const isOnlyBegun = ({ questionId, questionStatus }: QuestionSetEntry) =>
      !questionStatus && isBegun(this.get(questionId)?.answer ?? {})
    return questionSet.map((entry) =>
      isOnlyBegun(entry) ? { ...entry, skipped: false, questionStatus: 'ANSWERED' } : entry,
    )
  }

  keep(questionId: string, draft: Draft): void {
    this.drafts.set(questionId, draft)
    this.store()
  }

  drop(questionId: string): void {
    this.drafts.delete(questionId)
    this.store()
  }

  clear(): void {
    this.drafts.clear()
    this.store()
  }

  private store(): void {
    const { key, drafts } = this
    guarded(() => (drafts.size > 0 ? storage.setValue(key, Object.fromEntries(drafts)) : storage.removeValue(key)))
  }
}

export function isBegun({ answer, answers = [], jsonAnswer, ...rest }: Answer): boolean {
  return hasContent(answer) || chosenIds(rest).length > 0 || answers.some(isBegun) || Boolean(jsonAnswer)
}

/** With a storage that is full or closed, drafts last as long as the page. */
function guarded<Result>(work: () => Result): Result | undefined {
  try {
    return work()
  } catch (error) {
    ErrorLog.warn('Drafts -> storage', error)
    return undefined
  }
}
