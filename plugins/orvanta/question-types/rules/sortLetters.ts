import type { Question } from '#assessment/model/Question.ts'
import { mapOptions, optionsOf } from './options.ts'

/** The letter of a place, the same in every language: it is stored with questions and answers. */
export function getMatchingContainerName(position: number): string {
  return 'ABCDEF'[position] ?? ''
}

/** The order in which the options stand is the correct one. */
export function withSortLetters(question: Question): Question {
  const letters = optionsOf(question).map((_, index) => getMatchingContainerName(index))
  const lettered = mapOptions(question, (_, index) => ({ matchingContainerName: letters[index] }))
  return { ...lettered, correctAnswer: letters.join('') }
}
