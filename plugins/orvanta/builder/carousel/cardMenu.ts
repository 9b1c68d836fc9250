/*
 * Decides which actions a lesson card's menu offers and turns a chosen one into the edit event
 * that carries it out. The menu is built anew from the card, the lesson and a few facts passed in,
 * then put through the shared filter, so no state is kept. Both halves use the same action names:
 * an entry's name is later the key that picks its event. Removing and renaming are offered in the
 * menu but have no event, so a caller must deal with them itself.
 */
import { CARD_EVENT, CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { namesOf } from '#foundation/constants/namesOf.ts'
import { lang } from '#foundation/locale/lang.ts'
import { TOOL_NAME } from '#lesson/commands/LESSON_EVENT_TABLES.ts'
import type { EditEvent } from '#lesson/editing/EditEvent.ts'
import {
  hasExclusiveContent,
  isHiddenCard,
  isPollCard,
  isSegmentCard,
  isStudentCard,
  isTeacherCard,
} from '#lesson/model/cardKinds.ts'
import { findCardIndex } from '#lesson/model/findCardById.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import type { DropdownOption } from '#ui-kit/elements/buttons/DropdownOptions.tsx'
import { MenuItemFilter, SEPARATOR } from '#ui-kit/elements/buttons/MenuItemFilter.ts'

export const CAROUSEL_ACTION = namesOf(
  'ADD_CARD_TO_LESSON',
  'ADD_SEGMENT',
  'ADD_TEACHER_CARD',
  'ANCHOR_ALL',
  'UNANCHOR_ALL',
  'CHANGE_BACKGROUND',
  'CHANGE_BACKGROUND_LOCAL',
  'DUPLICATE',
  'EDIT_QUESTIONS',
  'REMOVE_ITEM',
  'RENAME',
  'TOGGLE_AUTOSEND',
  'TOGGLE_VISIBILITY',
  'SET_COVER_CARD',
)

export type CarouselAction = keyof typeof CAROUSEL_ACTION

/**
 * An absent flag counts as false, so a caller that leaves out mayAssess gets no entry for editing
 * questions.
 */
export interface MenuFacts {
  lesson: Lesson
  isLocalApp?: boolean
  mayAssess?: boolean
  /** A co-editor is on the card. */
  hasOthers?: boolean
  isBackgroundTaken?: boolean
}

/** What a card's menu offers, in its order. */
export function cardMenu(card: Card, facts: MenuFacts): DropdownOption[] {
  const { lesson, isLocalApp = false, mayAssess = false } = facts
  const texts = lang.core.carousel
  const [isTeachers, isSegment, isStudents] = [isTeacherCard(card), isSegmentCard(card), isStudentCard(card)]
  const isFree = !hasExclusiveContent(card)
  const isPage = isTeachers || isPollCard(card)
  // A false permission takes the entry out of the menu, while a false isEnabled leaves it in view
  // but unavailable.
  const option = (action: CarouselAction, text: string, permission: boolean, isEnabled = true, icon?: string) => ({
    ...{ action, text, permission, icon },
    enabled: () => isEnabled,
  })
  // One object serves as each separator. The filter drops those with nothing to divide: a student
  // card's menu keeps one of the three.
  const line = { text: SEPARATOR }
  // Both names fill the same entry, but the local one stays enabled even if isBackgroundTaken is
  // set.
  const background = isLocalApp ? 'CHANGE_BACKGROUND_LOCAL' : 'CHANGE_BACKGROUND'
  const questions = card.activityCount ? texts.contextMenuOptionEditQuestions : texts.contextMenuOptionAddQuestions
  return MenuItemFilter.filter([
    option(
      'TOGGLE_AUTOSEND',
      texts.contextMenuOptionAutoSend,
      isStudents,
      true,
      card.autoSend ? 'p-icon-check' : undefined,
    ),
    line,
    option(
      background,
      texts.contextMenuOptionChangeBackground,
      !isStudents && isFree,
      isLocalApp || !facts.isBackgroundTaken,
    ),
    option('RENAME', texts.contextMenuOptionRename, isSegment),
    option('DUPLICATE', texts.contextMenuOptionDuplicate, isPage),
    option('TOGGLE_VISIBILITY', isHiddenCard(card) ? texts.contextMenuOptionShow : texts.contextMenuOptionHide, isPage),
    option('REMOVE_ITEM', texts.contextMenuOptionRemove, true, canDelete(lesson, card) && !facts.hasOthers),
    option('ANCHOR_ALL', texts.contextMenuOptionAnchor, isTeachers && isFree),
    option('UNANCHOR_ALL', texts.contextMenuOptionUnanchor, isTeachers && isFree),
    line,
    option('EDIT_QUESTIONS', questions, isTeachers && mayAssess && !isLocalApp && lesson.type !== 'TEMP'),
    line,
    option('ADD_TEACHER_CARD', texts.contextMenuOptionInsertCard, !isStudents),
    option('ADD_SEGMENT', texts.contextMenuOptionInsertSegment, !isStudents),
    option('ADD_CARD_TO_LESSON', texts.copyCard, isTeachers && !isLocalApp),
    option(
      'SET_COVER_CARD',
      texts.contextMenuOptionSetCoverCard,
      isTeachers || isSegment,
      lesson.coverCard?.id !== card.id,
    ),
  ])
}

/** A lesson keeps its first segment and one teacher card. */
function canDelete({ cards }: Lesson, card: Card): boolean {
  // Relies on the first segment being at index 0; a later segment may go.
  if (isSegmentCard(card)) return card.id !== cards[0]?.id
  // Hidden teacher cards count too: with two teacher cards either may go, with one it may not.
  return !isTeacherCard(card) || cards.filter(isTeacherCard).length > 1
}

/** The event that carries out an action. Removing and renaming take more than that. */
export function eventOfAction(
  lesson: Lesson,
  card: Card,
  action: Exclude<CarouselAction, 'REMOVE_ITEM' | 'RENAME'>,
): EditEvent {
  // One past the card, so that a new card lands right after it: a card at index 2 gives 3.
  const index = findCardIndex(lesson, card.id) + 1
  const onCard = (type: string) => ({ type, data: { card } })
  const panel = (toolName: string) => ({ type: CARD_EVENT.ACTIVATE_TOOL, data: { toolName, card } })
  // The whole table is built for each call and one entry taken from it, so its values must stay
  // free of side effects.
  return {
    ADD_TEACHER_CARD: { type: CARD_EVENT.ADD, data: { cardType: CARD_TYPE.TEACHER, index } },
    ADD_SEGMENT: { type: CARD_EVENT.ADD, data: { cardType: CARD_TYPE.SEGMENT, index } },
    ANCHOR_ALL: onCard(CARD_EVENT.ANCHOR_ALL),
    UNANCHOR_ALL: onCard(CARD_EVENT.UNANCHOR_ALL),
    TOGGLE_VISIBILITY: onCard(CARD_EVENT.VISIBILITY_TOGGLE),
    TOGGLE_AUTOSEND: onCard(CARD_EVENT.AUTO_SEND_TOGGLE),
    DUPLICATE: onCard(CARD_EVENT.DUPLICATE),
    CHANGE_BACKGROUND: panel(TOOL_NAME.CHANGE_BACKGROUND),
    CHANGE_BACKGROUND_LOCAL: panel(TOOL_NAME.CHANGE_BACKGROUND_LOCAL),
    ADD_CARD_TO_LESSON: panel(TOOL_NAME.ADD_CARD_TO_LESSON),
    EDIT_QUESTIONS: panel(TOOL_NAME.IMPORT_LBA),
    SET_COVER_CARD: { type: CARD_EVENT.COVER_CARD_SET, data: { lessonId: lesson.id, cardId: card.id } },
  }[action]
}
