import { COMPONENT_TYPE } from './COMPONENT_TYPE.ts'
import { namesOf } from './namesOf.ts'

/** Stored cards hold these. */
export const CARD_TYPE = namesOf('SEGMENT', 'TEACHER', 'STUDENT', 'POLL')

/** Stored lessons hold these in `cardAspectRatio`. */
export const CARD_RATIO = { STANDARD: '4:3', WIDE: '16:9', WIDE_2: '16:10', ULTRA_WIDE: '21:9' } as const

/** Letters of a card's or section's name. Each page of the lesson shows it on one line. */
export const LONGEST_CARD_NAME = 1000

/** The size of a card's picture in the strip of cards: one height, so that the strip stays even. */
export const CARD_THUMB = {
  [CARD_RATIO.STANDARD]: { width: 128, height: 96 },
  [CARD_RATIO.WIDE]: { width: 171, height: 96 },
  [CARD_RATIO.WIDE_2]: { width: 154, height: 96 },
  [CARD_RATIO.ULTRA_WIDE]: { width: 224, height: 96 },
  STANDARD: { width: 128, height: 96 },
} as const

/** What views ask to be done with a card. The desktop shell raises the same names. */
export const CARD_EVENT = eventsOf(
  'card',
  'SELECTION_CHANGE',
  'UNSELECT',
  'ADD',
  'ADD_POLL',
  'RESET',
  'ANCHOR_ALL',
  'UNANCHOR_ALL',
  'REMOVE',
  'VISIBILITY_TOGGLE',
  'AUTO_SEND_TOGGLE',
  'DUPLICATE',
  'CHANGE_BACKGROUND',
  'STYLES_UPDATE',
  'ACTIVATE_TOOL',
  'UPDATE',
  'ADD_TO_LESSON',
  'REORDER_COMPONENTS',
  'ANNOTATIONS_CLEARED',
  'ANNOTATIONS_ADDED',
  'ADD_DRIVE_ITEM',
  'ADD_TOOL_ITEM',
  'PRESENTATION_CHANGED',
  'REORDER_CARD',
  'MOVE_STUDENT_CARD',
  'SWAP_TEACHER_TO_STUDENT',
  'SWAP_STUDENT_TO_TEACHER',
  'COVER_CARD_SET',
  'NAVIGATE',
  'HISTORY_CHANGE',
)

/** What views ask to be done with a card's components. The desktop shell raises the same names. */
export const COMPONENT_EVENT = eventsOf(
  'component',
  'CREATE',
  'BATCH_CREATE',
  'CREATE_DUPLICATE',
  'REMOVE',
  'BATCH_REMOVE',
  'UPDATE',
  'STYLES_UPDATE',
  'BATCH_STYLES_UPDATE',
  'BATCH_UPDATE',
  'SELECT',
  'CLEAR_SELECTION',
  'ACTIONS_EDIT',
  'GROUP',
  'UNGROUP',
  'PICKED',
)

/** The plane on which a poll card's bubbles lie. Their places are counted from its middle. */
export const POLLING_CARD = { CANVAS: { WIDTH: 5000, HEIGHT: 3750, WIDTH_D2: 2500, HEIGHT_D2: 1875 } } as const

export const LESSON_CONSTANTS = {
  POLLING_CARD,
  CARD_TYPE,
  CARD_RATIO,
  CARD_THUMB,
  COMPONENT_TYPE,
  CARD_EVENT,
  COMPONENT_EVENT,
}

/** Cards and components share names such as UPDATE, so each event's value also tells whose it is: "card:update". */
function eventsOf<const Owner extends string, const Name extends string>(
  owner: Owner,
  ...names: Name[]
): { readonly [N in Name]: `${Owner}:${Lowercase<N>}` } {
  const events = names.map((name) => [name, `${owner}:${name.toLowerCase()}`])
  return Object.fromEntries(events)
}
