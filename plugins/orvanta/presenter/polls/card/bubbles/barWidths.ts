import type { Column } from '../../service/countAnswers.ts'

const BAR = 96
/** A long word is broken only where it is wider than so many of its letters. */
const LETTER = { width: 11, most: 14 }
/** Many names stand side by side under their bar, but only in so many columns that all bars are in sight. */
const NAMES = { inColumn: 12, width: 150, columns: 7 }
const GAP = 8
/** What the bubble has around its bars. */
const FRAME = 56

/** The width of each option's bar, with its label and its names. */
export function widthsOfBars(data: readonly Column[], showNames: boolean): number[] {
  const total = data.reduce((sum, { names }) => sum + names.length, 0)
  const inColumn = Math.max(NAMES.inColumn, total / NAMES.columns)
  return data.map(({ label, names }) => {
    const longestWord = Math.max(...label.split(/\s+/).map((word) => word.length))
    const forNames = showNames ? Math.max(1, Math.ceil(names.length / inColumn)) * NAMES.width : 0
    return Math.max(BAR, Math.min(longestWord, LETTER.most) * LETTER.width, forNames)
  })
}

/** Of the whole bubble. */
export function widthOfBars(data: readonly Column[], showNames: boolean): number {
  return widthsOfBars(data, showNames).reduce((sum, width) => sum + width + GAP, FRAME - GAP)
}
