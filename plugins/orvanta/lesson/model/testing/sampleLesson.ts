import type { NewComponent } from '../Component.ts'
import type { Lesson } from '../Lesson.ts'
import { openLesson } from '../openLesson.ts'

export const box = (id: string, more: Partial<NewComponent> = {}): NewComponent => ({
  id,
  type: 'shape',
  ordinal: 10,
  styles: { left: 100, top: 100, width: 200, height: 100, fill: 'red' },
  blob: { url: 'rect' },
  ...more,
})

/** The segment A with the cards a1 (and its student card s1) and a2, and the segment B with b1. */
export function sampleLesson(): Lesson {
  const card = (id: string, components: NewComponent[] = []) =>
    ({ id, type: 'TEACHER', visible: true, autoSend: true, styles: { width: 800, height: 600 }, components }) as const
  const ink = box('ink', {
    type: 'scribble',
    styles: {},
    blob: { __groups: [{ points: [{ points: [{ x: 10, y: 10 }] }] }] },
  })
  return openLesson({
    id: 'lesson',
    name: 'Sample',
    cards: [
      { id: 'A', type: 'SEGMENT' },
      { ...card('a1', [box('one'), box('two', { ordinal: 20 }), ink]), tracks: [card('s1', [box('three')])] },
      card('a2'),
      { id: 'B', type: 'SEGMENT' },
      card('b1', [box('four')]),
    ],
  })
}

/** The cards in short: "A a1(s1) a2". */
export function outline({ cards }: Pick<Lesson, 'cards'>): string {
  return cards.map(({ id, tracks = [] }) => id + tracks.map((track) => `(${track.id})`).join('')).join(' ')
}

/** Fails whoever changes the record, or anything in it. */
export function frozen<Value>(value: Value): Value {
  if (typeof value !== 'object' || value === null || Object.isFrozen(value)) return value
  Object.values(value).forEach(frozen)
  return Object.freeze(value)
}

/** Without what only one page knows. */
export function comparable<Value>(value: Value): Value {
  const isOwn = (key: string) => ['lastModified', 'tempCreatedOn', '_focusOnCreate'].includes(key)
  return JSON.parse(JSON.stringify(value, (key, inner) => (isOwn(key) ? undefined : inner)))
}
