import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { CardType, NewCard } from './Lesson.ts'

type AnyCard = NewCard | null | undefined

/** Older cards have no `type`: what they refer to tells their kind. */
export function getCardKind({ type, teacherCard, segment }: NewCard): CardType {
  if (type === CARD_TYPE.POLL) return CARD_TYPE.POLL
  if (teacherCard?.id) return CARD_TYPE.STUDENT
  if (type === CARD_TYPE.SEGMENT) return CARD_TYPE.SEGMENT
  return type === CARD_TYPE.TEACHER || segment?.id ? CARD_TYPE.TEACHER : CARD_TYPE.SEGMENT
}

const isOfKind = (kind: CardType) => (card: AnyCard) => (card ? getCardKind(card) === kind : false)

export const isSegmentCard = isOfKind(CARD_TYPE.SEGMENT)
export const isTeacherCard = isOfKind(CARD_TYPE.TEACHER)
export const isStudentCard = isOfKind(CARD_TYPE.STUDENT)
export const isPollCard = isOfKind(CARD_TYPE.POLL)

/** The place beside a teacher card where its student card would be. */
export function isEmptyStudentCard(card: AnyCard): boolean {
  return isStudentCard(card) && !card?.id
}

export function isHiddenCard(card: AnyCard): boolean {
  return card?.visible === false
}

/** A page of the lesson as its students read it afterwards. */
export function isHandedOut(card: AnyCard): boolean {
  return !isSegmentCard(card) && !isHiddenCard(card) && !isPollCard(card)
}

/** It stands for a section of the lesson's assessment. */
export function hasLBA(card: AnyCard): boolean {
  return Boolean(card?.assessmentSection?.id)
}

export function hasAssessment(card: AnyCard): boolean {
  return hasLBA(card) && Boolean(card?.activityCount)
}

/** A learning activity takes the whole card. */
export function hasExclusiveContent(card: AnyCard): boolean {
  const activities: string[] = [COMPONENT_TYPE.LEARNINGACTIVITY, COMPONENT_TYPE.LEARNING_ACTIVITY]
  return card?.components?.some(({ type }) => activities.includes(type)) ?? false
}

/** A card outside any lesson, such as an answer or a page of a notebook, belongs to no segment either. */
export function isStandAloneCard(card: AnyCard): boolean {
  return isSegmentCard(card) && Boolean(card?.components?.length)
}
