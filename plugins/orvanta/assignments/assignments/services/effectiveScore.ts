import { readNumber } from '#foundation/locale/readNumber.ts'
import { STUDENT_RESPONSE_STATUS } from './ASSIGNMENT_STATUS_CONSTANTS.ts'

export interface Marks {
  typedScore: number | null
  /** The typed score stands above the rubric's, or above that of the member's group. */
  scoreOverride: boolean
  rubricScore: number | null
  /** They are of work that was given back since, and count for nothing. */
  isEarlier?: boolean
  /** The rubric was unlocked since it gave its score. That has left a zero, which counts for nothing either. */
  isReset?: boolean
}

export interface Scale {
  /** None for a delivery that isn't scored. */
  maxScore: number | null
  rubricMaxScore: number | null
}

/** What is turned in can be scored at once, and everybody's work once the assignment is closed. */
export const takesMarks = ({ isClosed }: { isClosed: boolean }, { status }: { status: string }): boolean =>
  isClosed || status === STUDENT_RESPONSE_STATUS.TURNED_IN

/** The score that counts for a student, a group, or a member of the given group; null while there is none. */
export function effectiveScore(
  scale: Scale & { isClosed: boolean },
  response: Marks & { status: string },
  group?: Marks,
): number | null {
  if (!scale.maxScore || !takesMarks(scale, response)) return null
  const work = group ?? response
  if (work.isEarlier) return overrideOf(response)
  const byRubric = scale.rubricMaxScore === scale.maxScore && !work.isReset ? work.rubricScore : null
  return overrideOf(response) ?? overrideOf(work) ?? byRubric ?? work.typedScore
}

/** From 0 to the maximum, with two decimals at most. */
export function isValidScore(score: number, maxScore: number): boolean {
  return score >= 0 && score <= maxScore && Number(score.toFixed(2)) === score
}

const overrideOf = (marks: Marks) => (marks.scoreOverride && !marks.isEarlier ? marks.typedScore : null)

/** A score as it is typed: null for none, NaN for what is no number. */
export function readScore(text: string): number | null {
  return text.trim() ? (readNumber(text) ?? Number.NaN) : null
}
