import type { Question } from '../model/Question.ts'

/** What is to be imported. Chosen questions stand in the order of their source. */
export type Choice =
  | { way: 'ticked' | 'all'; questions: Question[] }
  /** `from` and `to` count from 1. */
  | { way: 'range'; questions: Question[]; from: number; to: number }
  | { way: 'random'; count: number; total: number }

export const NOTHING: Choice = { way: 'ticked', questions: [] }

export function countOf(choice: Choice): number {
  return choice.way === 'random' ? Math.min(choice.count, choice.total) : choice.questions.length
}

export function chooseRange(shown: Question[], from: number, to: number): Choice {
  return { way: 'range', from, to, questions: shown.slice(from - 1, to) }
}

export function toggleQuestion(choice: Choice, all: Question[], question: Question): Choice {
  const before = new Set(choice.way === 'random' ? [] : choice.questions)
  return { way: 'ticked', questions: all.filter((one) => before.has(one) !== (one === question)) }
}
