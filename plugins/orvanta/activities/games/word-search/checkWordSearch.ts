/*
 * Gathers the problems in a word list: first those that the row check finds against the limits,
 * then repeats in column 0, compared by a grid key made for this blob.
 */
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import { checkRepeats, checkRows } from '../../document/checkRows.ts'
import type { ActivityProblem, BuilderBlob } from '../../document/LearningActivity.ts'
import { checkGridWord, gridKeyIn, spellingIn } from '../checkWord.ts'

const LIMITS = ACTIVITY_CONSTANTS.GAMES.WORD_SEARCH

export function checkWordSearch(blob: BuilderBlob): ActivityProblem[] {
  const word = { column: 0, isText: true, check: (text: string) => checkGridWord(text, LIMITS.LETTERS) }
  return [...checkRows(blob, [word], LIMITS), ...checkRepeats(blob, [0], gridKeyIn(spellingIn(blob, 0)))]
}
