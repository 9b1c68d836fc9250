/*
 * Builds new cards and puts them into the lesson, as teacher, student, poll or segment card or as
 * a copy of an existing one. A draft is fitted to the lesson's ids, size and theme, checked for a
 * refusal and committed, and the answer is then read back from the lesson. Duplicating takes a
 * shorter way of its own, and a poll may end up as a component on the current card instead.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { LessonSessionStore } from '../../commands/lessonToolStores.ts'
import type { NewComponent } from '../../model/Component.ts'
import { isPollCard, isSegmentCard, isStudentCard } from '../../model/cardKinds.ts'
import { getLessonCardSize } from '../../model/cardSizes.ts'
import { cloneCard } from '../../model/cloneCard.ts'
import { createPollCard, createSegmentCard, createStudentCard, createTeacherCard } from '../../model/createCards.ts'
import { findCardById, findCardIndex } from '../../model/findCardById.ts'
import { wasAskedElsewhere } from '../../model/isOfOtherClass.ts'
import type { Card, NewCard } from '../../model/Lesson.ts'
import { laterRooms } from '../../model/laterRooms.ts'
import { findRefusal, LESSON_REFUSAL } from '../../model/messages/findRefusal.ts'
import type { LessonMessage } from '../../model/messages/LessonMessage.ts'
import { resizeWithStudentCard } from '../../model/operations/applyAspectRatio.ts'
import { openCard, storeCard } from '../../model/storedForm.ts'
import { themeNewCard } from '../../themes/themeCard.ts'
import type { EditData } from '../EditEvent.ts'
import { type LessonSession, textOf } from '../LessonSession.ts'
import { createComponents } from './componentOperations.ts'

/** Adds a card of a kind, after the current one unless told otherwise, and goes to it unless it is a segment. */
export function addCard(
  session: LessonSession,
  { cardType, index = indexAfterCurrent(session), parentId = '', templateName, card = {}, pollId }: EditData,
): Card {
  const layout = templateName ? { layoutName: templateName } : {}
  // Functions, so that only the chosen kind is built. A missing or unknown `cardType` falls back
  // to a segment.
  const makers = {
    STUDENT: () => createStudentCard(parentId),
    TEACHER: () => createTeacherCard(index, { ...card, ...layout }),
    POLL: () => createPollCard(index, card, pollId),
    SEGMENT: () => createSegmentCard(index),
  }
  const added = createCard(session, (makers[cardType!] ?? makers.SEGMENT)())
  if (!isSegmentCard(added)) session.presence.selectCard({ cardId: added.id, replaceSelection: true })
  return added
}

/**
 * Takes the default place of `addCard`, right after the current card, and the new card becomes the
 * selected one.
 */
export function addOnNewCard(session: LessonSession, component: NewComponent): Card {
  return addCard(session, { cardType: CARD_TYPE.TEACHER, card: { components: [component] } })
}

/** On this class's poll card the poll becomes another bubble; anywhere else it gets its own card, which is the answer. */
export function addPoll(
  session: LessonSession,
  { pollId, pollName, position, hasOwnCard }: EditData,
): Card | undefined {
  const current = session.lessonEditingState.currentCard ?? session.lesson.cards[0]
  const { trackerId } = LessonSessionStore
  // Without a `trackerId` there is no class to compare with, so a poll card then counts as this
  // class's own.
  const isOthers = current && trackerId && wasAskedElsewhere(current, trackerId)
  if (current && isPollCard(current) && !hasOwnCard && !isOthers) {
    const bubbleMetadata = {
      pollId,
      styles: current.styles,
      pollCardVisible: !position,
      positioned: Boolean(position),
    }
    const styles = position ? { left: position.x, top: position.y } : {}
    createComponents(session, current.id, [{ type: COMPONENT_TYPE.POLL, styles, blob: { bubbleMetadata } }])
    // Bound at once, as the poll card is already in the lesson. A new poll card is bound only once
    // its creation is confirmed.
    bindToSession(current)
    return undefined
  }
  // Two polls in one millisecond still have an order.
  const tempCreatedOn = Math.max(Date.now(), ...session.lesson.cards.map((card) => (card.tempCreatedOn ?? 0) + 1))
  const poll = createPollCard(indexAfterCurrent(session), { tempCreatedOn, name: pollName }, pollId, current)
  const added = createCard(session, poll, bindToSession)
  session.presence.selectCard({ cardId: added.id, replaceSelection: true })
  return added
}

/** Whoever keeps the lesson makes the same copy. Without a connection that may be much later, and it is sent instead. */
export function duplicateCard(session: LessonSession, { card }: EditData): Card | undefined {
  const original = findCardById(session.lesson, card?.id)
  if (!original) throw textOf(LESSON_REFUSAL.CARD_NOT_FOUND)
  if (isStudentCard(original)) throw textOf('lesson.error.oneStudentCard')
  // The id is chosen here and travels in the message, so that every copy made from it has the same
  // id and can be looked up below.
  const cloneId = generateHouseId()
  const copy = cloneCard(original, cloneId)
  session.commit(
    session.link.isOpen
      ? { type: 'cardClone', data: { id: original.id, cloneId }, clonedCard: storeCard(copy) }
      : { type: 'cardCreate', data: { id: cloneId, card: copy, afterId: original.id } },
  )
  return findCardById(session.lesson, cloneId)
}

function createCard(session: LessonSession, draft: NewCard, onStored?: (card: Card) => void): Card {
  const { lesson } = session
  const card = fitToLesson(session, draft)
  // The place is told by the card in front: in a lesson of five cards, ordinal 3 gives the id of
  // `cards[2]`, while ordinal 9 or none gives that of the last card. Ordinal 0 finds no card and
  // leaves `afterId` undefined. A student card belongs to its teacher card and has no place in
  // this row.
  const afterId = isStudentCard(card)
    ? undefined
    : lesson.cards[Math.min(card.ordinal ?? Infinity, lesson.cards.length) - 1]?.id
  const message: LessonMessage = { type: 'cardCreate', data: { id: card.id, card, afterId } }
  // A teacher card's present student card makes way for the new one. It must go before the check
  // below, which reads `session.lesson` again and so judges the lesson without it.
  const former = findCardById(lesson, card.teacherCard?.id)?.tracks?.[0]
  if (former) session.commit({ type: 'cardRemove', data: { id: former.id } })
  const refusal = findRefusal(session.lesson, message)
  if (refusal) throw textOf(refusal)
  // `onStored` waits for the confirmation, and gets the fitted card rather than the one read back
  // from the lesson.
  session.commit(message, { onConfirm: () => onStored?.(card) })
  return findCardById(session.lesson, card.id) ?? card
}

/** With ids of its own, the lesson's card size and the template of its theme. */
function fitToLesson({ lesson, params }: LessonSession, draft: NewCard): Card {
  const styles = { backgroundColor: '', backgroundImage: '', ...draft.styles }
  const opened = openCard({ ...draft, styles })
  // Only a card whose id is already taken is cloned. Its ordinal is set again because `createCard`
  // works out the place from it.
  const card = findCardById(lesson, opened.id) ? { ...cloneCard(opened), ordinal: opened.ordinal } : opened
  // On a whiteboard the lesson's own aspect ratio is left out when the size is worked out; its
  // other styles still count.
  const size = getLessonCardSize(
    params.isWhiteboard ? { styles: { ...lesson.styles, cardAspectRatio: undefined } } : lesson,
  )
  // A draft that brings a width was laid out for a size, so it is resized as a whole. Any other
  // draft just takes on the lesson's size.
  const sized = draft.styles?.width
    ? resizeWithStudentCard(card, size)
    : { ...card, styles: { ...card.styles, ...size } }
  return isPollCard(sized) ? sized : themeNewCard(sized, lesson.theme)
}

function indexAfterCurrent({ lesson, lessonEditingState }: LessonSession): number {
  // A result below 0 counts as 0, so without a known current card the new one goes to index 1,
  // behind the first. With the current card at index 2 it is 3.
  return Math.max(findCardIndex(lesson, lessonEditingState.currentCard?.id), 0) + 1
}

/** The whiteboard's class session lives in another window. */
function bindToSession(card: Card): void {
  // The async wrapper turns a direct throw into a rejection as well, so one `catch` logs both.
  // Nobody waits for the binding, and its failure does not undo the card.
  const bind = async () => {
    if (DesktopBridge.bindPollCardToSessionFromWhiteboard)
      return DesktopBridge.bindPollCardToSessionFromWhiteboard(card)
    return (await laterRooms.loadPollService()).bindPollCardToSession(card.id)
  }
  bind().catch((error) => ErrorLog.error('LessonEditingController -> bindToSession', error))
}
