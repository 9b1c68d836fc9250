import { CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { isPollCard, isSegmentCard, isStudentCard, isTeacherCard } from '../cardKinds.ts'
import { findCardById, findCardIndex } from '../findCardById.ts'
import type { Card, Lesson } from '../Lesson.ts'
import { changeCard, inserted } from './changeCard.ts'

export interface OrdinalChange {
  id: string
  ordinal?: number
  segmentId?: string
}

/** Gives each card of the list its place and its segment. A card that has to change is replaced by a copy. */
export function updateCardOrdinal(cards: Card[] = []): OrdinalChange[] {
  const changes: OrdinalChange[] = []
  let segmentId = cards[0]?.id
  cards.forEach((card, ordinal) => {
    if (isSegmentCard(card)) segmentId = card.id
    const hasMoved = card.ordinal !== ordinal
    const isAdopted = card.id !== segmentId && card.segment?.id !== segmentId
    if (!hasMoved && !isAdopted) return
    cards[ordinal] = { ...card, ordinal, ...(isAdopted && { segment: { id: segmentId } }) }
    changes.push({ id: card.id, ...(hasMoved && { ordinal }), ...(isAdopted && { segmentId }) })
  })
  return changes
}

/**
 * Puts a student card in the place of its teacher card's, and any other after the card `afterId` or, without that
 * card, at its ordinal. A card that is in the lesson already changes nothing.
 */
export function addCard(lesson: Lesson, card: Card, afterId?: string): void {
  if (findCardById(lesson, card.id)) return
  if (isStudentCard(card)) {
    const teacher = findTopCard(lesson, card.teacherCard?.id)
    if (teacher && !isSegmentCard(teacher)) setStudentCard(lesson, teacher.id, card)
    return
  }
  const after = afterId ? findCardIndex(lesson, afterId) : -1
  const index = after >= 0 ? after + 1 : (card.ordinal ?? lesson.cards.length)
  const first = isSegmentCard(card) ? 0 : 1
  setCards(lesson, inserted(lesson.cards, Math.max(index, first), asTopCard(card)))
}

/** False when there is no such card, and for the first segment, which a lesson can't do without. */
export function removeCard(lesson: Lesson, cardId: string): boolean {
  const index = findCardIndex(lesson, cardId)
  const holder = lesson.cards[index]
  if (!holder) return false
  if (holder.id !== cardId) setStudentCard(lesson, holder.id, undefined)
  else if (index === 0) return false
  else setCards(lesson, without(lesson.cards, holder))
  return true
}

/**
 * Puts the named cards into the order of their ordinals, in the places that they take up between them. What a
 * co-editor has added or moved meanwhile thus keeps its neighbours.
 */
export function sortCards(lesson: Lesson, order: readonly OrdinalChange[]): void {
  const ordinals = new Map(order.flatMap(({ id, ordinal }) => (ordinal === undefined ? [] : [[id, ordinal] as const])))
  const named = lesson.cards.filter(({ id }) => ordinals.has(id))
  named.sort((a, b) => ordinals.get(a.id)! - ordinals.get(b.id)!)
  const cards = lesson.cards.map((card) => (ordinals.has(card.id) ? named.shift()! : card))
  const isSame = cards.every((card, index) => card === lesson.cards[index])
  if (!isSame && isSegmentCard(cards[0])) setCards(lesson, cards)
}

/** What puts a card right after another. A segment moves alone: each card belongs to the segment before it. */
export function orderAfterMove(lesson: Lesson, cardId: string | undefined, to: string | undefined): OrdinalChange[] {
  const card = findTopCard(lesson, cardId)
  const others = without(lesson.cards, card)
  const target = others.findIndex(({ id }) => id === to)
  return card && target >= 0 ? updateCardOrdinal(inserted(others, target + 1, card)) : []
}

/** Like the two below it does nothing where a card would be lost: a teacher card has room for one student card. */
export function swapTeacherCard(lesson: Lesson, cardId: string, to: string): void {
  const card = findTopCard(lesson, cardId)
  if (!card || !isTeacherCard(card) || card.tracks?.length || cardId === to || !hasRoom(lesson, to)) return
  setCards(lesson, without(lesson.cards, card))
  setStudentCard(lesson, to, card)
}

export function swapStudentCard(lesson: Lesson, cardId: string, to: string): void {
  const card = findCardById(lesson, cardId)
  if (!card || !isStudentCard(card) || !findTopCard(lesson, to)) return
  removeCard(lesson, cardId)
  addCard(lesson, { ...card, type: CARD_TYPE.TEACHER, teacherCard: null }, to)
}

export function moveStudentCard(lesson: Lesson, cardId: string, to: string): void {
  const card = findCardById(lesson, cardId)
  if (!card || !isStudentCard(card) || !hasRoom(lesson, to)) return
  removeCard(lesson, cardId)
  setStudentCard(lesson, to, card)
}

/** The card with all that its kind says about it, for the lesson's own list. */
export function asTopCard(card: Card): Card {
  if (isSegmentCard(card)) return card
  const { teacherCard: _, ...fields } = card
  const type = isPollCard(card) ? CARD_TYPE.POLL : CARD_TYPE.TEACHER
  const tracks = (card.tracks ?? []).map((track) => asStudentCard(track, card.id))
  return { ...fields, type, isTeacherCard: true, tracks } as Card
}

function asStudentCard({ segment: _, tracks: __, ...fields }: Card, id: string): Card {
  return { ...fields, type: CARD_TYPE.STUDENT, isTeacherCard: false, ordinal: 0, teacherCard: { id } }
}

function setStudentCard(lesson: Lesson, teacherId: string, card: Card | undefined): void {
  changeCard(lesson, teacherId, (teacher) => ({ ...teacher, tracks: card ? [asStudentCard(card, teacherId)] : [] }))
}

function setCards(lesson: Lesson, cards: Card[]): void {
  updateCardOrdinal(cards)
  lesson.cards = cards
}

function hasRoom(lesson: Lesson, teacherId: string): boolean {
  const teacher = findTopCard(lesson, teacherId)
  return isTeacherCard(teacher) && !teacher?.tracks?.length
}

function findTopCard(lesson: Lesson, id: string | undefined): Card | undefined {
  return lesson.cards.find((card) => card.id === id)
}

function without(cards: Card[], card: Card | undefined): Card[] {
  return cards.filter((one) => one !== card)
}
