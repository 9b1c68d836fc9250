import type { Question } from '../model/Question.ts'

/** What is to be imported from one source. Chosen questions stand in the order of their source. */
export type Choice =
  | { way: 'ticked' | 'all'; questions: Question[] }
  /** `from` and `to` count from 1. */
  | { way: 'range'; questions: Question[]; from: number; to: number }
  | { way: 'random'; count: number }

export const NOTHING: Choice = { way: 'ticked', questions: [] }

export const countOf = (choice: Choice) => (choice.way === 'random' ? choice.count : choice.questions.length)

export function chooseRange(shown: Question[], from: number, to: number): Choice {
  return { way: 'range', from, to, questions: shown.slice(from - 1, to) }
}

export function toggleQuestion(choice: Choice, all: Question[], question: Question): Choice {
  const before = chosenIn(choice)
  return { way: 'ticked', questions: all.filter(({ id }) => before.has(id) !== (id === question.id)) }
}

/** Their ids; a source that is opened again brings its questions anew. */
export const chosenIn = (choice: Choice) => new Set(choice.way === 'random' ? [] : choice.questions.map(({ id }) => id))
