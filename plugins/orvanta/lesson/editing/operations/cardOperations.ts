/*
 * Maps card events to operations that change the lesson through committed messages, or move the
 * selection, the panels or the current card through the session. Many entries are built with
 * `changing`, which looks the card up and commits one message; the others need a check beforehand,
 * several commits or something besides the lesson. A step that depends on an earlier commit reads
 * `session.lesson` again, because the card it held before is out of date by then.
 */
import { CARD_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { LessonSessionStore } from '../../commands/lessonToolStores.ts'
import { getRuntime } from '../../model/actions/runtime.ts'
import { CardService } from '../../model/CardService.ts'
import { convertToolItemIntoComponent, type ToolItem } from '../../model/convertToolItemIntoComponent.ts'
import { findCardById } from '../../model/findCardById.ts'
import { findCardToNavigateTo } from '../../model/findCardToNavigateTo.ts'
import { isOfOtherClass } from '../../model/isOfOtherClass.ts'
import type { Card } from '../../model/Lesson.ts'
import { diffCards } from '../../model/messages/diffLessons.ts'
import { LESSON_REFUSAL } from '../../model/messages/findRefusal.ts'
import type { LessonMessage } from '../../model/messages/LessonMessage.ts'
import { anchorAll, unanchorAll } from '../../model/operations/changeComponents.ts'
import { orderAfterMove } from '../../model/operations/placeCards.ts'
import { freeLostText } from '../../themes/themeCard.ts'
import { readOwnTheme } from '../../themes/themeLesson.ts'
import { CollabStateHelper } from '../CollabStateHelper.ts'
import type { EditData } from '../EditEvent.ts'
import { type LessonSession, textOf } from '../LessonSession.ts'
import { addCard, addOnNewCard, addPoll, duplicateCard } from './addCards.ts'
import { createComponents, idsOf, type Operation, prepareComponents } from './componentOperations.ts'
import { toDriveComponent } from './toDriveComponent.ts'

/** What each card event does. */
export const CARD_OPERATIONS: Record<string, Operation> = {
  // A missing `sync` means false here, whereas `navigate` falls back on the presence state.
  [CARD_EVENT.SELECTION_CHANGE]: (session, { card, sync, userToken, replaceSelection, isUnchosen }) =>
    session.presence.selectCard({ cardId: card?.id, sync: Boolean(sync), userToken, replaceSelection, isUnchosen }),
  [CARD_EVENT.UNSELECT]: (session, { cardId }) => cardId && session.presence.unselectCard(cardId),
  [CARD_EVENT.NAVIGATE]: navigate,
  [CARD_EVENT.ACTIVATE_TOOL]: (session, data) => session.panels.activate(data),

  [CARD_EVENT.ADD]: addCard,
  // Its answers are the class's: who takes back a stroke later must not take them along.
  [CARD_EVENT.ADD_POLL]: (session, data) => session.operate(() => addPoll(session, data), { step: null }),
  [CARD_EVENT.DUPLICATE]: duplicateCard,
  [CARD_EVENT.REMOVE]: removeCard,
  [CARD_EVENT.RESET]: resetCard,
  [CARD_EVENT.ADD_TO_LESSON]: (_, { card, cardId = card?.id ?? '', lessonId = '', copyAssessment }) =>
    CardService.copyToLesson(cardId, lessonId, copyAssessment),

  [CARD_EVENT.UPDATE]: changing(({ id }, { properties = {} }) => ({
    type: 'cardUpdate',
    data: { id, properties: withRemovals(properties) },
  })),
  [CARD_EVENT.VISIBILITY_TOGGLE]: changing(({ id, visible }) => ({
    type: 'cardUpdate',
    data: { id, properties: { visible: visible === false } },
  })),
  [CARD_EVENT.AUTO_SEND_TOGGLE]: changing(({ id, autoSend }) => ({
    type: 'cardUpdate',
    data: { id, properties: { autoSend: !autoSend } },
  })),
  // Works in two rounds: the new styles are committed first, then the text is adjusted to the
  // background the card has by now. An unknown card is passed over silently.
  [CARD_EVENT.CHANGE_BACKGROUND](session, { card, cardId = card?.id, styles = {} }) {
    if (!cardId || !findCardById(session.lesson, cardId)) return
    session.commit({ type: 'cardStylesUpdate', data: { id: cardId, styles: withRemovals(styles) } })
    const changed = findCardById(session.lesson, cardId)!
    // `freeLostText` gives back a card, not messages, so its differences from the stored card are
    // committed one by one. If it changes nothing, there is nothing to send.
    for (const message of diffCards(changed, freeLostText(changed, readOwnTheme(session.lesson))))
      session.commit(message)
  },
  [CARD_EVENT.COVER_CARD_SET]: changing(({ id }) => ({ type: 'lessonCoverCardUpdate', data: { id } })),

  [CARD_EVENT.REORDER_CARD](session, { card, to }) {
    // An empty order stands for no move, and no message is sent.
    const order = orderAfterMove(session.lesson, card?.id, to)
    if (order.length > 0) session.commit({ type: 'lessonCardsSort', data: { order } })
  },
  [CARD_EVENT.MOVE_STUDENT_CARD]: changing(({ id }, { from, to = '' }) => ({
    type: 'studentCardMove',
    data: { cardId: id, from, to },
  })),
  [CARD_EVENT.SWAP_TEACHER_TO_STUDENT]: changing(({ id }, { to = '' }) => ({
    type: 'swapTeacherToStudent',
    data: { cardId: id, to },
  })),
  [CARD_EVENT.SWAP_STUDENT_TO_TEACHER]: changing(({ id }, { from, to = '' }) => ({
    type: 'swapStudentToTeacher',
    data: { cardId: id, from, to },
  })),

  [CARD_EVENT.REORDER_COMPONENTS]: changing(({ id }, { order = [] }) => ({
    type: 'cardComponentsSort',
    data: { id, order },
  })),
  [CARD_EVENT.ANCHOR_ALL]: (session, { card }) => anchor(session, card?.id, anchorAll),
  [CARD_EVENT.UNANCHOR_ALL]: (session, { card }) => anchor(session, card?.id, unanchorAll),
  [CARD_EVENT.ANNOTATIONS_CLEARED]: changing(({ id }, { annotations }) => ({
    type: 'cardClearAnnotations',
    data: { cardId: id, components: idsOf(annotations) },
  })),
  [CARD_EVENT.ANNOTATIONS_ADDED](session, { cardId = '', annotations = [] }) {
    // Preparing may leave nothing to add, so the length is checked afterwards and an empty message
    // is avoided.
    const components = prepareComponents(session, cardId, annotations)
    if (components.length > 0) session.commit({ type: 'cardAddAnnotations', data: { cardId, components } })
  },
  [CARD_EVENT.ADD_DRIVE_ITEM](session, { cardId, item }) {
    const card = findCardById(session.lesson, cardId)
    // Selected, as a shape is: what comes from the drive is rarely at once where and as large as it should be.
    return createComponents(session, cardId, [{ ...toDriveComponent(card, item), _focusOnCreate: true }])[0]
  },
  [CARD_EVENT.ADD_TOOL_ITEM](session, { cardId, item = {} }) {
    const component = convertToolItemIntoComponent(item as ToolItem)
    // The answer differs by case: the new card when the item asks for one, otherwise the first
    // result of `createComponents`.
    return (item as ToolItem).newCard
      ? addOnNewCard(session, component)
      : createComponents(session, cardId, [component])[0]
  },
}

/** An operation that is one message about the event's card, as the lesson holds it now. */
export function changing(toMessage: (card: Card, data: EditData) => LessonMessage): Operation {
  // The event only says which card is meant, with `cardId` going before `card.id`; the values come
  // from the lesson. The toggles rely on this: a stored `visible` of false becomes true, while
  // true or undefined becomes false. If the card is gone, nothing happens and nothing is thrown.
  return (session, data) => {
    const card = findCardById(session.lesson, data.cardId ?? data.card?.id)
    if (card) session.commit(toMessage(card, data))
  }
}

/** A key without a value would get lost on the wire. */
export function withRemovals(fields: object): Record<string, unknown> {
  // Only undefined and null become null; false, 0 and an empty string stay. So `{ a: undefined, b:
  // 0 }` turns into `{ a: null, b: 0 }`.
  return Object.fromEntries(Object.entries(fields).map(([field, value]) => [field, value ?? null]))
}

/** Fails with the reason when the card may be neither removed nor reset. */
export function requireFreeCard({ lesson, presence }: LessonSession, cardId: string | undefined): Card {
  // The reasons differ: a missing id is reported as not found, an id the lesson does not hold as
  // not removed.
  if (!cardId) throw textOf(LESSON_REFUSAL.CARD_NOT_FOUND)
  const card = findCardById(lesson, cardId)
  if (!card) throw textOf(LESSON_REFUSAL.CARD_NOT_REMOVED)
  if (CollabStateHelper.isCardInUse(presence.state, card, presence.me)) throw textOf(LESSON_REFUSAL.CARD_IN_USE)
  return card
}

function removeCard(session: LessonSession, data: EditData): void {
  const card = requireFreeCard(session, data.card?.id)
  // The first card is refused even when nobody uses it, so a removal here cannot empty the lesson.
  if (card === session.lesson.cards[0]) throw textOf(LESSON_REFUSAL.CARD_NOT_REMOVED)
  session.commit({ type: 'cardRemove', data: { id: card.id } })
}

/** Only the current card has a state to go back to. */
function resetCard(session: LessonSession, { cardId }: EditData): void {
  const card = requireFreeCard(session, cardId)
  const { originalCard } = session.lessonEditingState
  // `originalCard` belongs to one card only. A reset of another card ends here without an error,
  // though the checks above may already have thrown.
  if (originalCard.id !== card.id) return
  // The differences are worked out once, before the first commit, and lead from the present card
  // back to the original. The change is announced after the last of them.
  for (const message of diffCards(card, originalCard as Card)) session.commit(message)
  session._notifyChange()
}

/**
 * Shared by anchoring and unanchoring, which differ only in `change`. Although that returns a
 * whole card, only the `actions` of its components are sent, in one batch for the whole card.
 */
function anchor(session: LessonSession, cardId: string | undefined, change: (card: Card) => Card): void {
  const card = findCardById(session.lesson, cardId)
  if (!card?.components.length) return
  const components = change(card).components.map((one) => ({
    id: one.id,
    blob: [{ property: 'actions', value: getRuntime(one) }],
  }))
  session.commit({ type: 'componentBatchUpdate', data: { components } })
  // Looked up again so that the note carries the card as it is after the batch.
  session.leaveNotes([{ type: CARD_EVENT.ANCHOR_ALL, cardId, card: findCardById(session.lesson, cardId) }])
}

function navigate(session: LessonSession, data: EditData): void {
  const { lesson, lessonEditingState, presence } = session
  // Cards of another class are passed over only while the link has a board. This holds for the
  // search for a target, not for a card named by `cardID`, which is taken as it is.
  const isPassed = (one: Card) =>
    Boolean(session.link.board) && isOfOtherClass(lesson, one, LessonSessionStore.trackerId)
  const card =
    findCardById(lesson, data.cardID) ??
    findCardToNavigateTo(lesson, lessonEditingState.currentCard?.id, data, isPassed)
  if (!card) return
  // An explicit `sync` wins, even when it is false. Without one, the move is synced only if the
  // presence state already has a `syncCardId`.
  presence.selectCard({
    cardId: card.id,
    replaceSelection: true,
    sync: data.sync ?? Boolean(presence.state.syncCardId),
  })
  // Called after the selection, and not at all when no target was found.
  session.params.onNavigate?.(card, data)
}
