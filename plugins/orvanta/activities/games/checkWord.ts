import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { BuilderBlob, DatasetCell } from '../document/LearningActivity.ts'
import { closeUp, gridLettersOf, lettersOf, spellingOf } from '../document/letters.ts'

interface LetterLimits {
  MIN: number
  MAX: number
}

/** What keeps a word out of a grid, as a sentence with {0} for its row. */
export function checkGridWord(word: string, limits: LetterLimits): string | undefined {
  const letters = lettersOf(closeUp(word))
  return letters.every((letter) => /^\p{L}/u.test(letter))
    ? checkLength(letters, limits)
    : lang.activity.problems.notLetters
}

export function checkLength({ length }: string[], { MIN, MAX }: LetterLimits): string | undefined {
  return length < MIN || length > MAX ? stringFormat(lang.activity.problems.wordLength, '{0}', MIN, MAX) : undefined
}

/** By whose rules the words of a column get their capitals. */
export const spellingIn = ({ content = [], writtenIn }: BuilderBlob, column: number): string =>
  spellingOf(
    content.map((cells) => cells[column]?.text ?? ''),
    writtenIn,
  )

/** The same for words that fill a grid alike. */
export const gridKeyIn =
  (spelling: string) =>
  ({ text }: DatasetCell): string =>
    gridLettersOf(text ?? '', spelling).join('')
