/*
 * Checks which pictures of a learner's change get a new address, and that repeated changes to a
 * long text stay cheap.
 */
import { expect, test } from 'vitest'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { movePicturesOf } from './learnersPictures.ts'

const picture = (src: string | number) => `<img src="/${src}" />`
const write = (value: string) => ({ property: 'content', value })

function lessonWith(content: string): Lesson {
  const text = { id: 'text', type: 'TEXT', styles: {}, blob: { content } }
  return { cards: [{ id: 'card', components: [text] }] } as unknown as Lesson
}

test('the pictures that a text has already stay as they are', () => {
  const sent = { id: 'text', blob: [write(picture('old') + picture('new'))] }
  // The stored text has the old picture only, so just the new one goes through `move`.
  const moved = movePicturesOf(sent, (address) => `/school${address}`, lessonWith(picture('old')))
  expect(moved.blob).toEqual([write(picture('old') + picture('school/new'))])
})

test('a message that names a long text thousands of times keeps nobody waiting', { timeout: 3000 }, () => {
  const long = Array.from({ length: 19_000 }, (_, index) => picture(index)).join('')
  const sent = { id: 'text', blob: Array.from({ length: 20_000 }, () => write('')) }
  // `toBe` asks for the very same object: where nothing changes, nothing is copied. The 19,000
  // stored pictures must not be searched out anew for each of 20,000 changes.
  expect(movePicturesOf(sent, (address) => address, lessonWith(long))).toBe(sent)
})
