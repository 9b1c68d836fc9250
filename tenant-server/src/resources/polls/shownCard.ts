import { z } from 'zod'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { getStoredType } from '#lesson/model/storedForm.ts'
import { line } from '../../http/fields.ts'
import { findOutsideMedia, leaveOutMedia } from '../../richText/outsideMedia.ts'
import { cleanCard } from '../lessons/cleanTexts.ts'
import { SAVED_CARD } from '../lessons/shapes.ts'

/** The wheel's cards are of a type that no lesson has. */
export const POLL_CARD = SAVED_CARD.extend({ type: line.optional(), tracks: z.unknown().optional() })

/** Characters of a request. Reading a longer drawing would keep others waiting, and is for another thread. */
export const LONGEST_READ_AT_ONCE = 100_000

/** Characters. A learner's drawing is nearly all ink, and a browser takes far longer for shapes. */
const LONGEST_BESIDE_INK = 500_000
/** What each component counts at least, as a board draws those of a whole class: thousands on each freeze it. */
const CHARACTERS_A_COMPONENT = 500
const INK = [COMPONENT_TYPE.SCRIBBLE, COMPONENT_TYPE.HIGHLIGHT].map(getStoredType)

/** A learner's card, cleaned and as JSON already: it is only stored and passed on. */
export interface Drawing {
  card: string
  /** The characters of the card that are no ink, or what its components count at least. */
  besideInk: number
  /** What the card loads from outside the school. */
  outside: string[]
}

export function toDrawing(card: NewCard): Drawing {
  return { card: JSON.stringify(card), besideInk: countBesideInk(card), outside: findOutsideMedia(card) }
}

/** As it is stored, beside what the learner was given. Without a text there is too much on it. */
export function toStoredDrawing({ card, besideInk, outside }: Drawing, readGiven: () => object): string | undefined {
  if (isTooMuchBesideInk(besideInk, readGiven)) return undefined
  return outside.length > 0 ? leaveOutMedia(card, outside, readGiven()) : card
}

/** Cleaned, and without the teacher's notes and a student card. */
export function toShownCard({ notes: _, tracks: __, ...card }: Partial<z.infer<typeof POLL_CARD>> = {}): NewCard {
  return cleanCard(card as NewCard)
}

function countBesideInk({ components = [] }: NewCard): number {
  const others = components.filter(({ type }) => !INK.includes(getStoredType(type)))
  return Math.max(JSON.stringify(others).length, others.length * CHARACTERS_A_COMPONENT)
}

/** What the teacher has laid on the card comes back with the answer. Pictures from the wheel lie in the card itself. */
function isTooMuchBesideInk(count: number, readGiven: () => object): boolean {
  if (count <= LONGEST_BESIDE_INK) return false
  const given = JSON.stringify(readGiven())
  // A question holds its card as text.
  const components = given.match(/"type\\*":/g)?.length ?? 0
  return count > LONGEST_BESIDE_INK + given.length + components * CHARACTERS_A_COMPONENT
}
