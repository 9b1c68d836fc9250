import type { QuestionResponse } from '../../../session/sessionRecords.ts'
import { studentKeyOf } from '../../service/PollRecord.ts'

/** What an answer may take of the board, where there are more than it shows at once. */
export interface Rank {
  /** One with more than twice as many makes room for it. */
  wordsBehind: number
  /** So many places in sight are for others, who may answer later. */
  placesLeft: number
}

/** About as many as a board shows at once. */
const WORDS_IN_SIGHT = 150
/** As if their student had given so many, surplus answers make room for any others. */
const SURPLUS = 1000
/**
 * A script is a new guest under each name, so the first guests keep places in sight, whatever number follows. Later ones leave
 * these free, and so in an honest hall nothing has to move for them.
 */
const FIRST = { guests: 10, words: 2 }
/** Only where more guests have come than a class has, other answers move for the first. */
const CLASS = 30
/** Places more that stay free with these: an answer that the teacher has put on another may have taken one. */
const SPARE = 5

/** By each response's id. Only of words does a student give several. */
export function rankAnswers(responses: readonly QuestionResponse[] = [], isWordSeed: boolean): Map<string, Rank> {
  const isLate = ({ guestsBefore = 0 }: QuestionResponse) => guestsBefore >= CLASS
  const isCrowd = responses.some(isLate)
  const totals = countByStudent(responses, isWordSeed)
  const share = WORDS_IN_SIGHT / totals.size
  const most = isWordSeed ? FIRST.words : 1
  const taken = new Map<string, number>()
  let placesLeft = FIRST.guests * most
  return new Map(
    responses.map((response) => {
      const { id = '', isSurplus, guestsBefore = Number.NaN } = response
      const key = studentKeyOf(response)
      const before = taken.get(key) ?? 0
      const isFirst = guestsBefore < FIRST.guests && (!isWordSeed || before < most)
      if (isFirst && before < most) {
        taken.set(key, before + 1)
        placesLeft = Math.max(0, placesLeft - 1)
      }
      const wordsBehind = isSurplus ? SURPLUS : Math.max(share, totals.get(key)!)
      return [
        id,
        {
          wordsBehind: isFirst && isCrowd ? 0 : wordsBehind,
          placesLeft: !isFirst && guestsBefore >= 0 && placesLeft > 0 ? placesLeft + SPARE : 0,
        },
      ]
    }),
  )
}

function countByStudent(responses: readonly QuestionResponse[], isWordSeed: boolean): Map<string, number> {
  const totals = new Map<string, number>()
  for (const key of responses.map(studentKeyOf)) totals.set(key, isWordSeed ? (totals.get(key) ?? 0) + 1 : 1)
  return totals
}
