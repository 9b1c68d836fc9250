import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { findComponentById } from './findCardById.ts'
import type { Lesson } from './Lesson.ts'
import type { LessonMessage } from './messages/LessonMessage.ts'
import { namedByMessage } from './messages/namedByMessage.ts'
import { isInk } from './operations/resizeCard.ts'

/** Whether a change is only about ink and covers. Before a class they are for that class, and no part of the lesson. */
export function isForClassOnly(lesson: Lesson, message: LessonMessage): boolean {
  const concerned = listMade(message) ?? namedByMessage(message).map((id) => findComponentById(lesson, id))
  return concerned.length > 0 && concerned.every((one) => one && (isInk(one) || one.type === COMPONENT_TYPE.REVEALER))
}

function listMade({ type, data }: LessonMessage) {
  if (type === 'componentCreate') return [data.component]
  return type === 'componentBatchCreate' || type === 'cardAddAnnotations' ? data.components : undefined
}
