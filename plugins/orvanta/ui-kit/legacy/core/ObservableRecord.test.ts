/*
 * Checks the ways in which a record reports changes: to MobX reactions that have read a field, to
 * bound handlers, and to the records that hold it. The tests collect what arrives in a list or a
 * mock and compare the whole, so a surplus notice fails as well as a lacking one.
 */
import { autorun } from 'mobx'
import { expect, test, vi } from 'vitest'
import { holderOf, ObservableRecord, type RecordEvent } from './ObservableRecord.ts'

interface Lesson extends ObservableRecord {
  title: string
  cards: (ObservableRecord & { name: string })[]
}

/**
 * The nested `owner` is given as a plain object but is used as a record afterwards, with its own
 * `get` and `set`.
 */
const makeLesson = () => new ObservableRecord({ title: 'Fractions', owner: { name: 'Ada' }, cards: [] }) as Lesson

test('whoever read a field learns of its change, also of one that did not exist yet', () => {
  const lesson = makeLesson()
  const seen: unknown[] = []
  // Runs once at the start, which gives the first entry. Reading the absent `subject` is enough to
  // be told when it is set, whereas `unread` is never read and adds no entry.
  const stop = autorun(() => seen.push([lesson.title, lesson.get('owner.name'), lesson.get('subject')]))
  lesson.set('owner.name', 'Grace')
  lesson.set('subject', 'maths')
  lesson.title = 'Halves'
  lesson.set('unread', 1)
  stop()
  expect(seen).toEqual([
    ['Fractions', 'Ada', undefined],
    ['Fractions', 'Grace', undefined],
    ['Fractions', 'Grace', 'maths'],
    ['Halves', 'Grace', 'maths'],
  ])
})

test('events tell what was set, and holders learn of changes inside', () => {
  const lesson = makeLesson()
  const events: unknown[] = []
  lesson.bind('set', ({ field, value }: RecordEvent) => events.push(['set', field, value]))
  lesson.bind('change', ({ field, sender }: RecordEvent) => events.push(['change', field, sender === lesson]))
  // Setting an equal value raises `set` but no `change`.
  lesson.set('title', 'Fractions')
  lesson.set('title', 'Halves')
  // The holder gets a `change` with the path `owner.name` and itself as sender, but no `set`.
  lesson.get<ObservableRecord>('owner').set('name', 'Grace')
  lesson.cards.push({ name: 'Card 1' } as Lesson['cards'][0])
  lesson.cards[0]?.set('name', 'First')
  expect(events).toEqual([
    ['set', 'title', 'Fractions'],
    ['set', 'title', 'Halves'],
    ['change', 'title', true],
    ['change', 'owner.name', true],
    ['change', 'cards', true],
  ])
  expect(holderOf(lesson.cards[0]!)).toBe(lesson)
  expect(lesson.toJSON()).toEqual({ title: 'Halves', owner: { name: 'Grace' }, cards: [{ name: 'First' }] })
})

test('handlers get an event record, once or until they leave', () => {
  const [parent, child] = [new ObservableRecord(), new ObservableRecord()]
  const handler = vi.fn((event: RecordEvent) => event.sender === parent && event.id)
  parent.one('child:done', handler)
  const end = parent.bubble('done', child, 'child:done')
  // The bubbled event has the parent as its sender and keeps the data, so the handler returns 7.
  // `one` then lets go, and the second trigger isn't heard.
  child.trigger('done', { id: 7 })
  child.trigger('done')
  expect(handler.mock.results).toEqual([{ type: 'return', value: 7 }])
  parent.bind('child:done', handler)
  // Ends the bubbling while the handler stays bound, so the call count remains at one.
  end()
  child.trigger('done')
  expect(handler).toHaveBeenCalledOnce()
})
