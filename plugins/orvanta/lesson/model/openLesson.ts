import { generateHouseId } from '#foundation/users/houseIds.ts'
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import type { Lesson, LessonTheme, NewLesson } from './Lesson.ts'
import { asTopCard, updateCardOrdinal } from './operations/placeCards.ts'
import { openCard } from './storedForm.ts'

/** A stored or a new lesson as page and server edit it. Nothing is dropped, and the given record stays as it was. */
export function openLesson(stored: NewLesson): Lesson {
  const cards = (stored.cards ?? []).map((card) => asTopCard(openCard(card)))
  updateCardOrdinal(cards)
  const theme = stored.theme && { theme: unwrapTheme(stored.theme) }
  return { ...stored, id: stored.id || generateHouseId(), cards, ...theme }
}

/** Some themes are stored with their templates one level further down. */
export function unwrapTheme(theme: LessonTheme): LessonTheme {
  const { content } = theme
  return isPlainObject(content) && content.content ? { ...theme, content: content.content } : theme
}
