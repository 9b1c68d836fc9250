import { allCards, type LessonDocument } from './LessonDocument.ts'
import { refCodeService } from './refCodeService.ts'

/** An open lesson calls its components' types by name, a stored one by id. Names without an id stay. */
export function encodeComponentTypes<Lesson extends LessonDocument>(lesson: Lesson): Lesson {
  for (const { components } of allCards(lesson)) {
    for (const component of components ?? []) {
      const id = component.type && refCodeService.getComponentTypeId(component.type)
      if (id) component.type = id
    }
  }
  return lesson
}
