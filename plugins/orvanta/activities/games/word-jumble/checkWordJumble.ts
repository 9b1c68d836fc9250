/*
 * Checks the rows of a word jumble: a clue in column 0 and a word in column 1, whose letters are
 * counted as capitals.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import { checkRows } from '../../document/checkRows.ts'
import type { ActivityProblem, BuilderBlob } from '../../document/LearningActivity.ts'
import { capitalsOf } from '../../document/letters.ts'
import { checkLength, spellingIn } from '../checkWord.ts'

const LIMITS = ACTIVITY_CONSTANTS.GAMES.WORD_JUMBLE

export function checkWordJumble(blob: BuilderBlob): ActivityProblem[] {
  const spelling = spellingIn(blob, 1)
  const check = (word: string) => {
    const letters = capitalsOf(word, spelling)
    // A wrong length is reported first. A word such as AAA then fails, since every order of its
    // letters spells it.
    return (
      checkLength(letters, LIMITS.LETTERS) ??
      (new Set(letters).size > 1 ? undefined : lang.activity.problems.sameLetters)
    )
  }
  return checkRows(blob, [0, { column: 1, isText: true, check }], LIMITS)
}
