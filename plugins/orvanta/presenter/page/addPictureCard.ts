import { photoComponent } from '#builder/bar/card/photoComponent.ts'
import { CARD_EVENT, CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { EditHandler } from '#lesson/commands/sendEdit.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import { findPlaceAfter } from './findPlaceAfter.ts'

/** Puts a photo on a new card after the current one; the controller goes there. */
export async function addPictureCard(
  onCardEvent: EditHandler,
  lesson: Lesson,
  current: Card | undefined,
  photo: string,
): Promise<unknown> {
  const component = await photoComponent(photo, current)
  const card = { components: component ? [component] : [] }
  const data = { cardType: CARD_TYPE.TEACHER, ...findPlaceAfter(lesson, current), card }
  return onCardEvent({ type: CARD_EVENT.ADD, data })
}
