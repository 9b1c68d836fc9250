/*
 * Turns changes to bubbles into component events, and sends them to the handlers of the card that
 * was set last. A bubble may exist without a component, so an edit first looks for one, on the
 * card and then among those just created, and either updates it or creates it. Connections are
 * components of their own, which name their two ends by relative ids. Starting a poll and adding a
 * card to the lesson go to other handlers, with a card built from the bubble.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { CARD_EVENT, CARD_TYPE, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { type EditHandlers, sendEdit } from '#lesson/commands/sendEdit.ts'
import type { EditData } from '#lesson/editing/EditEvent.ts'
import type { ComponentStyles, NewComponent, Point } from '#lesson/model/Component.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import type { PollRequest } from '../../../session/manager/startActivity.ts'
import { BUBBLE_TYPES, type BubbleMetadata, type BubbleRecord, type BubbleValue } from './BubbleRecord.ts'
import { toBubbleCard } from './bubbleCard.ts'
import { metadataOf } from './buildComponents.ts'

export interface EditedCard extends EditHandlers {
  model?: NewCard
  onPollStart?: (request: PollRequest, card: NewCard) => unknown
}

export interface BubbleChanges {
  styles?: Pick<ComponentStyles, 'left' | 'top' | 'borderColor'>
  content?: BubbleValue | { card: NewCard }
  metadata?: BubbleMetadata
}

/** Stores what the teacher does on a polling card as that card's components. */
export class CardEdits {
  private card: EditedCard = {}
  /** By bubble id: what was created and hasn't come back with the card yet. */
  private readonly created = new Map<string, NewComponent>()

  setCard(card: EditedCard): void {
    // Compared by identity: another components array ends the wait for what was created, while a
    // card with the same array keeps it.
    if (card.model?.components !== this.card.model?.components) this.created.clear()
    this.card = card
  }

  /** A bubble gets its component with its first change. */
  async onBubbleUpdate(bubble: BubbleRecord, changes: BubbleChanges, { skipHistory = false } = {}): Promise<void> {
    const component = this.findComponent(bubble)
    // The bubble's id is passed along so that its next change, made before the card comes back,
    // finds this component and doesn't create a second one.
    if (!component) return this.create(buildNewBubbleComponent(bubble, changes), bubble.id)
    const { content, metadata } = changes
    // Each blob property is sent whole. Metadata is therefore laid over what is stored, or a
    // change of one field would drop the others; content replaces the old content.
    const blob = {
      ...(content && { bubbleContent: content }),
      ...(metadata && { bubbleMetadata: { ...metadataOf(component), ...metadata } }),
    }
    const lists = { styles: toChanges(changes.styles, component.styles), blob: toChanges(blob, component.blob) }
    // A move or a new colour alone goes out as a styles update. As soon as content or metadata is
    // touched it is a full update, which carries both lists.
    const type = lists.blob.length > 0 ? COMPONENT_EVENT.UPDATE : COMPONENT_EVENT.STYLES_UPDATE
    await this.send(type, { component, changes: lists }, skipHistory)
  }

  /** Its component stays and names its answers, which so don't come back. */
  onBubbleDelete(bubble: BubbleRecord): Promise<void> {
    const { responseIds } = bubble
    // The ids are added only when the bubble has some, as an undefined value would overwrite those
    // already stored.
    return this.onBubbleUpdate(bubble, { metadata: { deleted: true, ...(responseIds && { responseIds }) } })
  }

  /** The teacher hasn't asked for it, so it is no step to undo. */
  onPollPlaced(anchor: BubbleRecord, { x, y }: Point): Promise<void> {
    const metadata = { positioned: true, relativeId: generateHouseId(false) }
    return this.onBubbleUpdate(anchor, { styles: { left: x, top: y }, metadata }, { skipHistory: true })
  }

  onConnectionAdd(start: BubbleRecord, end: BubbleRecord): Promise<void> {
    // Asking for the ids may itself send an edit for either bubble. Both are under way before the
    // connector that refers to them is created.
    const connectionData = { start: this.requireRelativeId(start), end: this.requireRelativeId(end) }
    const type = COMPONENT_TYPE.POLL_BUBBLE_CONNECTOR
    return this.create({ id: generateHouseId(), type, styles: {}, blob: { connectionData } })
  }

  onConnectionDelete(id: string): Promise<void> {
    return this.send(COMPONENT_EVENT.REMOVE, { component: { id } })
  }

  /** The poll is asked on a card of what the bubble holds. Rejects when it doesn't start. */
  async onPollStart(bubble: BubbleRecord, request: PollRequest): Promise<void> {
    const { model, onPollStart } = this.card
    const segment = model?.segment?.id ? { segment: { id: model.segment.id } } : {}
    // Awaited, so that a failure of the handler reaches the caller. Of the segment only the id
    // goes along.
    await onPollStart?.(request, { ...toBubbleCard(bubble), ...segment })
  }

  onAddToLesson(bubble: BubbleRecord): Promise<void> {
    const { model, onCardEvent } = this.card
    // Right behind the current card: ordinal 4 gives index 5, and a card without an ordinal gives
    // 1.
    const place = { index: (model?.ordinal ?? 0) + 1, parentId: model?.segment?.id }
    const data = { cardType: CARD_TYPE.TEACHER, card: toBubbleCard(bubble), ...place }
    return sendEdit(onCardEvent, { src: this, type: CARD_EVENT.ADD, data })
  }

  private requireRelativeId(bubble: BubbleRecord): string {
    const component = this.findComponent(bubble)
    const known = component && metadataOf(component).relativeId
    if (known) return known
    const relativeId = generateHouseId(false)
    // Not awaited, since the caller needs the id at once. For a bubble without a component this
    // creates one, and the id given here wins over the one generated there.
    void this.onBubbleUpdate(bubble, { metadata: { relativeId } })
    return relativeId
  }

  private findComponent({ id, componentId = id }: BubbleRecord): NewComponent | undefined {
    // A bubble that names no component is looked up by its own id, which is how a note is found.
    // What the card holds goes before what is still remembered as created.
    return this.card.model?.components?.find((one) => one.id === componentId) ?? this.created.get(id)
  }

  private create(component: NewComponent, bubbleId?: string): Promise<void> {
    // Remembered before sending, so that it can be found while the edit is still on its way.
    // Connectors pass no bubble id and aren't kept.
    if (bubbleId) this.created.set(bubbleId, component)
    return this.send(COMPONENT_EVENT.CREATE, { component })
  }

  private send(type: string, data: EditData, skipHistory = false): Promise<void> {
    const { model, onComponentEvent } = this.card
    return sendEdit(onComponentEvent, { src: this, type, skipHistory, data: { cardId: model?.id, ...data } })
  }
}

/** A note's component has the note's own id. */
function buildNewBubbleComponent(bubble: BubbleRecord, { styles, content, metadata }: BubbleChanges): NewComponent {
  const { id, type, x, y, color, pollId, responseIds, card, value } = bubble
  const isNote = type === BUBBLE_TYPES.TEACHER
  const derived = { ...(pollId && { pollId }), ...(responseIds && { responseIds }) }
  // The given styles and metadata come last and override the bubble's own. A note takes the given
  // content, else its card, else its value.
  return {
    id: isNote ? id : generateHouseId(),
    type: COMPONENT_TYPE.POLL_BUBBLE,
    styles: { left: x, top: y, borderColor: color, ...styles },
    blob: {
      bubbleMetadata: { type, relativeId: generateHouseId(false), ...derived, ...metadata },
      ...(isNote && { bubbleContent: content ?? (card ? { card } : value) }),
    },
  }
}

/**
 * A left moved from 10 to 40 becomes property left, value 40, old 10. No values give an empty
 * list, by which the event's type is chosen.
 */
function toChanges(values: object = {}, old: Record<string, unknown> = {}) {
  return Object.entries(values).map(([property, value]) => ({ property, value, old: old[property] }))
}
