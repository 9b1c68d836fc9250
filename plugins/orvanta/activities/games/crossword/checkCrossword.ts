/*
 * Lists what is wrong with a crossword's table before it can be played: faulty rows, repeated
 * words, and words that could cross no other. The spelling is worked out once from the word
 * column, so repeats and crossings are judged by the same letters.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import { checkRepeats, checkRows, listBegunRows, problemAt } from '../../document/checkRows.ts'
import type { ActivityProblem, BuilderBlob } from '../../document/LearningActivity.ts'
import { gridLettersOf } from '../../document/letters.ts'
import { checkGridWord, gridKeyIn, spellingIn } from '../checkWord.ts'

const LIMITS = ACTIVITY_CONSTANTS.GAMES.CROSSWORD

export function checkCrossword(blob: BuilderBlob): ActivityProblem[] {
  const word = { column: 1, isText: true, check: (text: string) => checkGridWord(text, LIMITS.LETTERS) }
  const spelling = spellingIn(blob, 1)
  return [
    ...checkRows(blob, [0, word], LIMITS),
    ...checkRepeats(blob, [1], gridKeyIn(spelling)),
    ...checkCrossings(blob, spelling),
  ]
}

function checkCrossings(blob: BuilderBlob, spelling: string): ActivityProblem[] {
  const words = listBegunRows(blob, [1])
    .map(({ row, cells }) => ({
      row,
      text: cells[1]?.text ?? '',
      letters: gridLettersOf(cells[1]?.text ?? '', spelling),
    }))
    .filter(({ letters }) => letters.length > 0)
  // A single word has no partner to cross, so it isn't reported.
  if (words.length < 2) return []
  // Not each word with each: a script's table has thousands.
  const uses = new Map<string, number>()
  // The Set counts a letter once per word. Otherwise the two Bs of BOB would look like a letter
  // shared with another word.
  for (const letter of words.flatMap(({ letters }) => [...new Set(letters)])) {
    uses.set(letter, (uses.get(letter) ?? 0) + 1)
  }
  // With CAT, TEA and DOG, the letters T and A count 2, so only DOG is reported.
  return words
    .filter(({ letters }) => letters.every((letter) => uses.get(letter) === 1))
    .map(({ row, text }) => problemAt(row, 1, lang.activity.problems.noSharedLetter, text.trim()))
}
