import { MAX_OPTIONS } from '#assessment/model/Constants.ts'
import type { Reason } from '../../jobs/JobKind.ts'

/** A question as a file gives it. Its texts are HTML that nobody has cleaned yet. A typed answer may earn a part of its point. */
export interface Draft {
  type: 'MULTIPLE_CHOICE' | 'SHORT_TEXT' | 'NUMBER' | 'MATH_FORMULA' | 'LONG_TEXT'
  text: string
  options: { text: string; correct: boolean; points?: number; tolerance?: number }[]
  /** In which the numbers of the answers are written, where that is known. */
  language?: string
}

/** What can be used of a file, and why the rest can't. */
export interface Reading {
  drafts: Draft[]
  reasons: Reason[]
}

export const MOST_QUESTIONS = 1000

export const isChoiceOfFittingSize = ({ length }: Draft['options']): boolean => length >= 2 && length <= MAX_OPTIONS
