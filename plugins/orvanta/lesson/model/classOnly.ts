import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { findComponentById } from './findCardById.ts'
import type { Lesson } from './Lesson.ts'
import type { LessonMessage } from './messages/LessonMessage.ts'
import { namedByMessage } from './messages/namedByMessage.ts'

/** Whether a change is only about covers. Before a class they are played with, and the lesson keeps its own as they were. */
export function isForClassOnly(lesson: Lesson, message: LessonMessage): boolean {
  const concerned = listMade(message) ?? namedByMessage(message).map((id) => findComponentById(lesson, id))
  return concerned.length > 0 && concerned.every((one) => one?.type === COMPONENT_TYPE.REVEALER)
}

function listMade({ type, data }: LessonMessage) {
  if (type === 'componentCreate') return [data.component]
  return type === 'componentBatchCreate' || type === 'cardAddAnnotations' ? data.components : undefined
}
