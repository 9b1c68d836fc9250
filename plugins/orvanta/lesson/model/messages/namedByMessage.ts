import type { EditData, LessonMessage } from './LessonMessage.ts'

/** The components whose contents a message changes: some messages name one, others a list. */
export function rewrittenBy({ type, data }: LessonMessage): readonly EditData['componentUpdate'][] {
  if (type === 'componentBatchUpdate') return data.components
  return type === 'componentUpdate' ? [data] : []
}

/** Those whose looks or places it changes. */
function restyledBy({ type, data }: LessonMessage): readonly EditData['componentStylesUpdate'][] {
  if (type === 'componentBatchStylesUpdate') return data.componentStyles
  return type === 'componentStylesUpdate' ? [data] : []
}

export const changedByMessage = (message: LessonMessage): string[] =>
  [...rewrittenBy(message), ...restyledBy(message)].map(({ id }) => id)

/** Those that it takes away. */
export function removedByMessage({ type, data }: LessonMessage): readonly string[] {
  if (type === 'componentBatchRemove') return readRemovedIds(data)
  if (type === 'cardClearAnnotations') return data.components
  return type === 'componentRemove' || type === 'componentGroupRemove' ? [data.id] : []
}

export function readRemovedIds({ components, componentIds }: EditData['componentBatchRemove']): string[] {
  return (components ?? componentIds ?? []).map((entry) => (typeof entry === 'string' ? entry : entry.id))
}

/** All of them, by their ids. None for a message that only adds, or that concerns cards. */
export const namedByMessage = (message: LessonMessage): string[] => [
  ...changedByMessage(message),
  ...removedByMessage(message),
]
