import type { ComponentBlob } from './Component.ts'
import type { CardStyles } from './Lesson.ts'

type Check = (value: unknown) => boolean

const isRecord: Check = (value) => typeof value === 'object' && value !== null
const isListOf =
  (isItem: Check): Check =>
  (value) =>
    Array.isArray(value) && value.every(isItem)

/** By hand, as a card's ink has tens of thousands of points. */
function hasPoints(isPoint: Check): Check {
  const isList = isListOf(isPoint)
  return (value) => isRecord(value) && isList((value as { points?: unknown }).points ?? [])
}

const isPage: Check = (value) => isRecord(value) && !isRecord((value as { document?: unknown }).document)

/** What a page reads of a component outside of its view, where an error would take the whole page with it. */
const CHECKS: [field: string, isSound: Check][] = [
  ['__groups', isListOf(hasPoints(hasPoints(isRecord)))],
  ['components', Array.isArray],
  ['onPage', isPage],
  ['erasedPages', isListOf(isPage)],
]

/** The fields that no page of ours writes like this. Anybody in a lesson can send them. */
export function findMalformed(blob: ComponentBlob): string[] {
  const isMalformed = ([field, isSound]: (typeof CHECKS)[number]) => !isSound(blob[field]) && isPresent(blob[field])
  return CHECKS.filter(isMalformed).map(([field]) => field)
}

/** The blob itself when it is sound. */
export function withoutMalformed(blob: ComponentBlob): ComponentBlob {
  const malformed = findMalformed(blob)
  if (malformed.length === 0) return blob
  return Object.fromEntries(Object.entries(blob).filter(([field]) => !malformed.includes(field)))
}

/** What a page makes a card's background of, also in lists. */
const BACKGROUND = ['backgroundColor', 'backgroundImage', 'backgroundSize']

/** The styles themselves when their background is named by texts. */
export function withSoundBackground(styles: CardStyles): CardStyles {
  const isMalformed = (field: string) =>
    BACKGROUND.includes(field) && isPresent(styles[field]) && typeof styles[field] !== 'string'
  if (!BACKGROUND.some(isMalformed)) return styles
  return Object.fromEntries(Object.entries(styles).filter(([field]) => !isMalformed(field)))
}

const isPresent = (value: unknown) => value !== undefined && value !== null
