import { readRemovedIds } from './applyLessonMessage.ts'
import type { LessonMessage } from './LessonMessage.ts'

/** The components that a message changes, by their ids. None for one that only adds, or that concerns cards. */
export function namedByMessage({ type, data }: LessonMessage): readonly string[] {
  switch (type) {
    case 'componentBatchUpdate':
      return data.components.map(({ id }) => id)
    case 'componentBatchStylesUpdate':
      return data.componentStyles.map(({ id }) => id)
    case 'componentBatchRemove':
      return readRemovedIds(data)
    case 'cardClearAnnotations':
      return data.components
    case 'componentRemove':
    case 'componentUpdate':
    case 'componentStylesUpdate':
    case 'componentGroupRemove':
      return [data.id]
    default:
      return []
  }
}
