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
  if (words.length < 2) return []
  return words
    .filter((word) => !words.some((other) => other !== word && other.letters.some((one) => word.letters.includes(one))))
    .map(({ row, text }) => problemAt(row, 1, lang.activity.problems.noSharedLetter, text.trim()))
}
