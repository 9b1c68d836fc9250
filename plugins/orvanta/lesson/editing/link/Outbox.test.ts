/*
 * Checks that what this page has written, and the server hasn't confirmed, outlasts both the
 * removals of others and a fresh load of the lesson. Each test adds letters, changes the confirmed
 * lesson beneath them and reads the result from `shown`.
 */
import { expect, test } from 'vitest'
import { findComponentById } from '../../model/findCardById.ts'
import { applyLessonMessage } from '../../model/messages/applyLessonMessage.ts'
import type { LessonMessage } from '../../model/messages/LessonMessage.ts'
import { sampleLesson } from '../../model/testing/sampleLesson.ts'
import { Outbox } from './Outbox.ts'

const write = (old: string, value: string): LessonMessage => {
  return { type: 'componentUpdate', data: { id: 'one', blob: [{ property: 'content', old, value }] } }
}

test('a text in which words are on their way stays on the page while somebody else removes it', () => {
  const outbox = new Outbox(sampleLesson())
  outbox.add({ uid: 'waiting', message: write('', '<p>Bus</p>') })
  outbox.underlay({ type: 'componentRemove', data: { id: 'one' } })
  outbox.underlay({ type: 'cardRemove', data: { id: 'a1' } })
  expect(findComponentById(outbox.shown, 'one')?.blob.content).toBe('<p>Bus</p>')
  expect(findComponentById(outbox.shown, 'two')).toBeDefined()

  // The confirmed lesson lacks the card by now just as the loaded one does, so the text can come
  // back only if the removals noted earlier outlast the load.
  outbox.replace(applyLessonMessage(sampleLesson(), { type: 'cardRemove', data: { id: 'a1' } }), [])
  expect(findComponentById(outbox.shown, 'one')?.blob.content).toBe('<p>Bus</p>')
})

test('a text whose confirmation got lost isn’t shown twice when the lesson is loaded again', () => {
  const lesson = applyLessonMessage(sampleLesson(), write('', '<p>Bus</p>'))
  const outbox = new Outbox(lesson)
  outbox.add({ uid: 'arrived', message: write('<p>Bus</p>', '<p>Bus</p><p>Tram</p>') })
  outbox.add({ uid: 'waiting', message: write('<p>Bus</p><p>Tram</p>', '<p>Bus</p><p>Tram</p><p>Ferry</p>') })

  // The loaded text holds the tram already, beside somebody else's “By bus”. So 'arrived' adds
  // nothing, and 'waiting' adds only the ferry.
  outbox.replace(applyLessonMessage(lesson, write('', '<p>By bus</p><p>Tram</p>')), ['arrived'])
  expect(findComponentById(outbox.shown, 'one')?.blob.content).toBe('<p>By bus</p><p>Tram</p><p>Ferry</p>')

  const { shown } = outbox
  // Its layer had changed nothing, so it goes without a rebuild and `shown` stays the very same
  // object.
  outbox.takeOut(outbox.letters[0]!)
  expect([outbox.shown === shown, outbox.letters.map(({ uid }) => uid)]).toEqual([true, ['waiting']])
})
