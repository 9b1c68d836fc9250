import type { Question } from '#assessment/model/Question.ts'
import { changeRow, rowsOf } from './rows.ts'
import { generateNewActivity, withSlots } from './slots.ts'

/** Percentages of the picture, from its top left corner in every language. */
export interface Spot {
  left: number
  top: number
}

/** How far apart markers without a place of their own stand. */
export const MARKER_STAGGER = 8

/** The address of the picture to label, stored bare or as a style value. */
export function imageOf({ metadata }: Pick<Question, 'metadata'>): string {
  const stored = metadata?.styles?.backgroundImage?.trim() ?? ''
  return /^url\((['"]?)(.*)\1\)$/s.exec(stored)?.[2] ?? stored
}

export function withImage(question: Question, url: string): Question {
  return withStyles(question, { backgroundImage: `url(${url})` })
}

export function spotOf({ metadata }: Question, index: number): Spot {
  const [left, top] = [metadata?.styles?.left, metadata?.styles?.top].map((text) => Number.parseFloat(text ?? ''))
  if (Number.isFinite(left) && Number.isFinite(top)) return { left: onPicture(left!), top: onPicture(top!) }
  return { left: onPicture(40 + MARKER_STAGGER * (index + 1)), top: 50 }
}

export function moveMarker(question: Question, index: number, { left, top }: Spot): Question {
  const styles = { left: `${Math.round(onPicture(left))}%`, top: `${Math.round(onPicture(top))}%` }
  return changeRow(question, index, withStyles(rowsOf(question)[index]!, styles))
}

/** A marker without text, at the first of six spots that no other one covers. */
export function addMarker(question: Question): Question {
  const slots = rowsOf(question)
  const taken = slots.map(spotOf)
  const spots = [35, 65].flatMap((top) => [50, 25, 75].map((left) => ({ left, top })))
  const isFree = ({ left, top }: Spot) => taken.every((other) => Math.hypot(other.left - left, other.top - top) > 12)
  const added = withSlots(question, [...slots, generateNewActivity(question.answerOptionCode?.id, '', slots)])
  return moveMarker(added, slots.length, spots.find(isFree) ?? spots[0]!)
}

function withStyles(question: Question, styles: object): Question {
  return { ...question, metadata: { ...question.metadata, styles: { ...question.metadata?.styles, ...styles } } }
}

const onPicture = (percent: number) => Math.min(100, Math.max(0, percent))
