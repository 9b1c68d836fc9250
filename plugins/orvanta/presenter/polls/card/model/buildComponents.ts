/*
 * Works out what a polling card draws from its stored components and the polls they name. Stored
 * bubbles are read first, then each known poll gives its anchor and its bubbles, into which the
 * stored changes are merged. The teacher's notes follow, and connections come last because their
 * ends are looked up among the bubbles that are shown. The result is built anew at each call, and
 * keepUnchanged puts earlier records back where nothing that it compares has changed.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { NewComponent } from '#lesson/model/Component.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { readPixels } from '#lesson/model/readPixels.ts'
import type { PollRecord } from '../../service/PollRecord.ts'
import { buildAnswerBubbles, type StoredBubble, withStyles } from './answerBubbles.ts'
import {
  type Anchor,
  BUBBLE_TYPES,
  type BubbleMetadata,
  type BubbleRecord,
  type BubbleValue,
  bubbleTypeFromPollTypeId,
  type Connection,
  DEFAULT_CARD_STYLES,
  DISPLAY_COLOR,
} from './BubbleRecord.ts'
import { POLL_CARD_PLACE } from './grid.ts'

const { SEED, OVERVIEW, POLL_CARD, TEACHER } = BUBBLE_TYPES

export interface CanvasContent {
  /** Those that are drawn. */
  bubbles: BubbleRecord[]
  connections: Connection[]
  anchors: Anchor[]
}

/** What a polling card shows for its components and the polls that they name. A poll that isn't there shows nothing. */
export function buildComponents(
  components: readonly NewComponent[],
  polls: ReadonlyMap<string, PollRecord>,
): CanvasContent {
  const ofType = (wanted: string) => components.filter(({ type }) => type === wanted)
  const stored = ofType(COMPONENT_TYPE.POLL_BUBBLE).map(bubbleFromComponent)
  const shown = ofType(COMPONENT_TYPE.POLL).flatMap((component) => {
    const poll = polls.get(metadataOf(component).pollId ?? '')
    return poll ? buildPoll(component, poll, stored) : []
  })
  // Notes are shown straight from their components. Other stored bubbles appear only by way of
  // their poll.
  const notes = stored.filter(({ type, deleted }) => type === TEACHER && !deleted)
  const bubbles = [...shown.flatMap((poll) => poll.bubbles), ...notes]
  // Connectors name their ends by relativeId, while the canvas gets bubble ids. The map holds
  // shown bubbles only, so a connection with a deleted end is left out, though its component
  // stays.
  const idsByRelativeId = new Map(bubbles.flatMap(({ id, relativeId }) => (relativeId ? [[relativeId, id]] : [])))
  const connections = ofType(COMPONENT_TYPE.POLL_BUBBLE_CONNECTOR).flatMap(({ id = '', blob }) => {
    const ends = blob?.connectionData as Partial<Connection> | undefined
    const [start, end] = [ends?.start, ends?.end].map((relativeId) => idsByRelativeId.get(relativeId ?? ''))
    return start && end ? { id, start, end } : []
  })
  return { bubbles, connections, anchors: shown.map(({ anchor }) => anchor) }
}

/**
 * Other components, and polls without an id, give an empty list that flatMap drops. Duplicates are
 * kept.
 */
export function listPollIds(components: readonly NewComponent[]): string[] {
  return components.flatMap((one) => (one.type === COMPONENT_TYPE.POLL && metadataOf(one).pollId) || [])
}

export function metadataOf({ blob }: NewComponent): BubbleMetadata {
  return blob?.bubbleMetadata ?? {}
}

/** The new bubbles, with the earlier record in place of each that hasn't changed. */
export function keepUnchanged(earlier: readonly BubbleRecord[], bubbles: readonly BubbleRecord[]): BubbleRecord[] {
  const byId = new Map(earlier.map((bubble) => [bubble.id, bubble]))
  return bubbles.map((bubble) => {
    const known = byId.get(bubble.id)
    return known && TRAITS.every((read) => read(known) === read(bubble)) ? known : bubble
  })
}

/**
 * What counts as a change. Names are joined because their array is built anew each time and would
 * never be the same one. Cards and pollData are compared by identity, which works for cards
 * because withStyles returns one record per card. A new field that affects the drawing has to be
 * listed here, or the earlier record stays.
 */
const TRAITS: ((bubble: BubbleRecord) => unknown)[] = [
  ...(['x', 'y', 'color', 'componentId', 'relativeId', 'card', 'pollData'] as const).map(
    (field) => (bubble: BubbleRecord) => bubble[field],
  ),
  ...(['text', 'image', 'url'] as const).map((field) => (bubble: BubbleRecord) => bubble.value?.[field]),
  ({ names }) => names?.join('\n'),
  ({ responseIds }) => responseIds?.length,
]

function buildPoll(component: NewComponent, poll: PollRecord, allStored: readonly StoredBubble[]) {
  const { type = bubbleTypeFromPollTypeId(poll.activityType?.id), ...metadata } = metadataOf(component)
  // The students may have been sent another card than the one at which the poll was started.
  const cardStyles = { ...DEFAULT_CARD_STYLES, ...(poll.card?.styles ?? metadata.styles) }
  const stored = allStored.filter(({ pollId }) => pollId === poll.id)
  // Should several be stored for one poll, the last one counts.
  const keptCard = stored.findLast((bubble) => bubble.type === POLL_CARD)
  const hasQuestion = Boolean(poll.card?.components?.length)
  const { positioned, deleted, pollCardVisible } = metadata
  // Only a poll that was added to others says so, and only such a one can be about the words of a bubble.
  const isWithoutCard = pollCardVisible === false || (pollCardVisible && isBubblesWords(poll.card))
  // Without pollCardVisible the question is shown whatever it holds, false hides it, and true
  // hides it only if it is a bubble's words.
  const hasPollCard = hasQuestion && !isWithoutCard
  const anchor: Anchor = {
    ...bubbleFromComponent(component),
    type,
    pollId: poll.id,
    positioned,
    hasPollCard,
    asked: hasQuestion && !hasPollCard && !deleted ? poll.card : undefined,
  }
  // The anchor is returned even where this stays empty, so that the canvas can still find the poll
  // a place.
  const bubbles: BubbleRecord[] = []
  // It has no place until the canvas has found it one.
  if (positioned === false) return { anchor, bubbles }
  if (hasPollCard) {
    const place = { x: anchor.x + POLL_CARD_PLACE.x, y: anchor.y + POLL_CARD_PLACE.y, color: DISPLAY_COLOR.GREY }
    const card = withStyles(poll.card!, cardStyles)
    const hasBars = type === OVERVIEW
    // The order of the spreads matters: a stored card overrides the default place and colour, but
    // not the id, which therefore stays the same once the teacher has moved the card.
    bubbles.push({ ...place, ...keptCard, hasBars, id: `card:${poll.id}`, type: POLL_CARD, pollId: poll.id, card })
  }
  if (type === SEED) bubbles.push(...buildAnswerBubbles(poll, anchor, stored, cardStyles))
  const hasBars = type === OVERVIEW && !deleted && poll.activityOptions?.length && poll.responses?.length
  // The bars are the anchor itself with the poll's data, so they share its id, place and colour.
  if (hasBars) bubbles.push({ ...anchor, pollData: poll })
  return { anchor, bubbles }
}

/** They are sent on a card without an id, and shown without it: so they are larger. */
function isBubblesWords({ id, components = [] }: NewCard = {}): boolean {
  return !id && components.length === 1 && components[0]!.type === COMPONENT_TYPE.TEXT
}

/**
 * The componentId tells a stored bubble from a computed one. Content is taken over for the
 * teacher's notes alone, as the other kinds get theirs from the poll.
 */
function bubbleFromComponent(component: NewComponent): StoredBubble {
  const { id = '', styles = {}, blob } = component
  const { type = SEED, pollId, relativeId, responseIds, deleted } = metadataOf(component)
  const { card, ...value } = (blob?.bubbleContent ?? {}) as BubbleValue & { card?: NewCard }
  return {
    ...{ id, componentId: id, type, pollId, relativeId, responseIds, deleted },
    ...{ x: readPixels(styles.left), y: readPixels(styles.top), color: styles.borderColor ?? DISPLAY_COLOR.GREY },
    ...(type === TEACHER && { card, value }),
  }
}
