/*
 * Checks the lesson stores through their setters and computed getters. The stores are module-wide
 * singletons that no hook resets between tests, so values set in one test are still there in the
 * next, and each test first sets what it goes on to read.
 */
import { autorun } from 'mobx'
import { expect, test } from 'vitest'
import { getDefaultTextStyle, setDefaultTextStyle } from '#ui-kit/rich-text/core/DefaultEditorStyle.ts'
import type { Card } from '../model/Lesson.ts'
import { LessonActiveCardStore, LessonEditStore, LessonToolStore } from './lessonToolStores.ts'

const card = (id: string, more: Partial<Card> = {}): Card => ({
  id,
  type: 'TEACHER',
  styles: {},
  components: [],
  ...more,
})

test('readers hear of a setter, and get the very records that were set', () => {
  const cards = [card('s', { type: 'SEGMENT' }), card('a')]
  const seen: Card[][] = []
  const stop = autorun(() => seen.push(LessonEditStore.cards))
  LessonEditStore.setLesson({ id: 'l', cards })
  // An autorun runs once when it is created and again after each change, hence three entries:
  // empty, both cards, then only the card that is no section.
  LessonEditStore.setExcludeSections(true)
  stop()
  expect(seen).toEqual([[], cards, [cards[1]]])
  // Holds because fields are observed by reference; deep observation would hand out a proxy
  // instead of this array.
  expect(seen[1]).toBe(cards)
})

test('the last drawing pen and its colour outlast the eraser and recognition', () => {
  LessonToolStore.setPenMode('HIGHLIGHTER')
  LessonToolStore.setPenMode('MATH_RECOGNITION')
  LessonToolStore.setPenMode('ERASER')
  LessonToolStore.setPenColor('#ff0000')
  expect(LessonToolStore).toMatchObject({ penPenMode: 'HIGHLIGHTER', hwrPenMode: 'MATH_RECOGNITION' })
  // The red went to the eraser, which was active then; this getter looks up the highlighter's own
  // colour.
  expect(LessonToolStore.penPenColor).toBe('#33ffff')
})

test('a colour that was picked for a text in the builder stays there, as the board has no tool to take it back', () => {
  setDefaultTextStyle('color', '#ff0000')
  LessonToolStore.reset()
  expect(getDefaultTextStyle('color')).toBe('')
})

test("a student card counts at its teacher card's place, and a poll card takes no tools", () => {
  const cards = [card('p', { type: 'POLL' }), card('a')]
  // The student card isn't in the list, so its place is that of "a", index 1, with the poll card
  // before it.
  LessonActiveCardStore.setCard(undefined, cards, card('a1', { teacherCard: { id: 'a' } }))
  expect([LessonActiveCardStore.last, LessonActiveCardStore.disableTools]).toEqual([true, false])
  LessonActiveCardStore.setCard(undefined, cards, cards[0])
  expect([LessonActiveCardStore.first, LessonActiveCardStore.disableTools]).toEqual([true, true])
})

test('the arrows lead to no section and no hidden card', () => {
  const cards = [card('s', { type: 'SEGMENT' }), card('a'), card('b'), card('h', { visible: false })]
  const ends = cards.slice(1, 3).map((active) => {
    LessonActiveCardStore.setCard(undefined, cards, active)
    return [LessonActiveCardStore.first, LessonActiveCardStore.last]
  })
  expect(ends).toEqual([
    [true, false],
    [false, true],
  ])
})
