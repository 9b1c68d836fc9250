import { listChanges } from '../applyChanges.ts'
import type { EditData, LessonMessage } from './LessonMessage.ts'
import { rewrittenBy } from './namedByMessage.ts'

/** Of a component: its words, its strokes and its picture. How it looks and where it lies is no writing. */
const WRITTEN = ['content', '__groups', 'bubbleContent', 'url']
/** Of a card. */
const SWITCHES = ['visible', 'autoSend']

/** The cards and components that a message writes on: whoever hasn't seen it can't remove them. */
export function writtenOn(message: LessonMessage): string[] {
  const { type, data, played } = message
  if (played) return []
  switch (type) {
    case 'componentCreate':
    case 'componentGroupCreate':
    case 'cardAddAnnotations':
      return [data.cardId]
    case 'componentBatchCreate':
      return [data.cardId ?? data.componentId ?? []].flat()
    case 'cardCreate':
      return [data.card.teacherCard?.id ?? []].flat()
    case 'studentCardMove':
    case 'swapTeacherToStudent':
      // It would go with the card that it lies below now.
      return [data.to]
    case 'cardNoteUpdate':
      return [data.id]
    case 'cardUpdate':
      return listChanges(data.properties).every(({ property }) => SWITCHES.includes(property)) ? [] : [data.id]
    default:
      return rewrittenBy(message)
        .filter(isWritten)
        .map(({ id }) => id)
  }
}

/** Whether a message takes away what others may be writing on. */
export const isRemoval = ({ type }: LessonMessage): boolean => /Remove$|^cardClear/.test(type)

function isWritten({ blob }: EditData['componentUpdate']): boolean {
  return listChanges(blob).some(({ property }) => WRITTEN.includes(property.split('.')[0]!))
}
