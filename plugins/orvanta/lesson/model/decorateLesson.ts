import { UserStore } from '#foundation/users/UserStore.ts'
import { decodeComponentType } from './decodeCard.ts'
import type { Lesson, NewLesson } from './Lesson.ts'
import { laterRooms } from './laterRooms.ts'
import { openLesson } from './openLesson.ts'
import { changeCard, withField } from './operations/changeCard.ts'

/** A loaded lesson, ready to be edited. */
export async function decorateLesson(loaded: NewLesson): Promise<Lesson> {
  return addLBADecoration(openLesson(await decodeComponentType({ cards: [], ...loaded })))
}

/** Tells each card that stands for a section of the lesson's assessment how many questions it has. */
export async function addLBADecoration(lesson: Lesson): Promise<Lesson> {
  if (!UserStore.isAuthenticated() || !lesson.assessment?.id) return lesson
  const sections = await laterRooms.findLBASectionsByAssessmentId(lesson.assessment.id)
  for (const { id, activities = [] } of sections) {
    const linked = lesson.cards.find(({ assessmentSection }) => assessmentSection?.id === id)
    changeCard(lesson, linked?.id, (card) => withField(card, 'activityCount', activities.length))
  }
  return lesson
}
