import { namesOf } from '#foundation/constants/namesOf.ts'
import type { Point } from '#lesson/model/Component.ts'
import type { CardStyles, NewCard } from '#lesson/model/Lesson.ts'
import type { PollRecord } from '../../service/PollRecord.ts'
import { looksOf } from '../../service/pollKinds.ts'

export const BUBBLE_TYPES = namesOf('SEED', 'OVERVIEW', 'POLL_CARD', 'TEACHER', 'TEXT_RESPONSE', 'CREATIVE_RESPONSE')

export type BubbleType = keyof typeof BUBBLE_TYPES

/** Stored cards hold these. */
export const DISPLAY_COLOR = {
  GREY: '#AAA8B2',
  RED: '#F75959',
  ORANGE: '#F89659',
  GREEN: '#35D0AD',
  BLUE: '#419DDB',
  PURPLE: '#8B75B1',
} as const

/** Of a card that names no size. */
export const DEFAULT_CARD_STYLES = { width: 1280, height: 720 } as const

/** Words, a picture of the drive, or a linked picture. */
export interface BubbleValue {
  text?: string
  image?: string | null
  type?: 'link'
  title?: string
  url?: string
}

/** What a component's blob says of its bubble. */
export interface BubbleMetadata {
  type?: BubbleType
  pollId?: string
  relativeId?: string
  responseIds?: string[]
  styles?: CardStyles
  pollCardVisible?: boolean
  positioned?: boolean
  deleted?: boolean
}

/** Its place is that of its middle, counted from the middle of the canvas. */
export interface BubbleRecord extends Point {
  /** Stays the same when a bubble that was derived from a poll gets a component. */
  id: string
  type: BubbleType
  color: string
  componentId?: string
  /** What connections call it, once it has a component. */
  relativeId?: string
  pollId?: string
  responseIds?: string[]
  /** One for each student, or word, that is counted in it. */
  names?: string[]
  /** Each student once. */
  students?: string[]
  value?: BubbleValue
  /** A student's long drawing is read only once it is looked at. */
  card?: NewCard
  /** Of the question to which a drawing is an answer. */
  cardStyles?: CardStyles
  pollData?: PollRecord
  /** The card on which its poll was asked is there too. */
  hasPollCard?: boolean
  /** Of such a card: the answers to its poll are bars. */
  hasBars?: boolean
}

/** The place around which a poll's answers gather. */
export interface Anchor extends BubbleRecord {
  pollId: string
  positioned?: boolean
  hasPollCard: boolean
  /** What the bubble held from which the poll was asked. */
  asked?: NewCard
}

/** Between two bubbles, by their ids. */
export interface Connection {
  id: string
  start: string
  end: string
}

export function bubbleTypeFromPollTypeId(typeId: string | undefined): BubbleType {
  return looksOf(typeId)?.answer === 'option' ? BUBBLE_TYPES.OVERVIEW : BUBBLE_TYPES.SEED
}

export function hasPicture({ value }: BubbleRecord): boolean {
  return Boolean(value?.image || (value?.type === 'link' && value.url))
}
