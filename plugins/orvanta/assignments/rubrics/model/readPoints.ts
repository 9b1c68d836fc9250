import { readNumber } from '#foundation/locale/readNumber.ts'

const MOST_POINTS = 1_000_000
const NUMBER = /[-+\u2212]?\p{Nd}[\p{Nd}.,'\u066b\u066c\s]*/u

/** The whole points that a text begins with or names, as in "4 pts"; 0 without any. */
export function readPoints(typed: string): number {
  const points = readNumber(typed.match(NUMBER)?.[0] ?? '') ?? 0
  return Math.max(-MOST_POINTS, Math.min(Math.trunc(points), MOST_POINTS)) || 0
}
