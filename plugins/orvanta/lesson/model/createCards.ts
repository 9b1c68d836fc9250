/*
 * Makes the records of new cards, one function for each kind, without giving them an id. Defaults
 * come first and the caller's fields are spread over them, so the order within each literal
 * decides what a caller can replace.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { NewComponent } from './Component.ts'
import type { NewCard } from './Lesson.ts'

export const DEFAULT_BACKGROUND = 'url(images/defaultbg.jpg)'

const SHOWN = { visible: true, autoSend: true }

export function createTeacherCard(ordinal: number | undefined, card: NewCard = {}): NewCard {
  // Spread after `card`, so that a student card passed in becomes a teacher card: with its
  // `teacherCard` left, `getCardKind` would still call it a student's.
  const kind = { type: CARD_TYPE.TEACHER, isTeacherCard: true, teacherCard: undefined }
  return { ...SHOWN, tracks: [], components: [], ...card, ...kind, ordinal }
}

export function createStudentCard(teacherCardId: string): NewCard {
  const teacherCard = { id: teacherCardId }
  return { ...SHOWN, type: CARD_TYPE.STUDENT, isTeacherCard: false, teacherCard, ordinal: 0, components: [] }
}

export function createSegmentCard(ordinal: number | undefined): NewCard {
  const styles = { backgroundImage: DEFAULT_BACKGROUND, backgroundSize: '100% 100%' }
  const name = lang.lesson?.defaultSegmentName
  return { ...SHOWN, type: CARD_TYPE.SEGMENT, isTeacherCard: false, name, ordinal, styles, components: [] }
}

/** The poll's answers are laid out on a canvas that looks like the card at which the poll was started. */
export function createPollCard(
  ordinal: number | undefined,
  card: NewCard = {},
  pollId?: string,
  template?: NewCard,
): NewCard {
  const poll: NewComponent = {
    type: COMPONENT_TYPE.POLL,
    styles: { left: 0, top: 0 },
    blob: { bubbleMetadata: { pollId, styles: { ...template?.styles }, relativeId: generateHouseId(false) } },
  }
  // Here `card` comes after everything but `ordinal`: if it brings `components`, they replace the
  // poll component instead of joining it, and its `type` wins too.
  return { isTeacherCard: true, visible: true, tracks: [], type: CARD_TYPE.POLL, components: [poll], ...card, ordinal }
}
