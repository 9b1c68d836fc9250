/*
 * Checks that joining texts stays bounded when one message repeats the same component a thousand
 * times.
 */
import { expect, test } from 'vitest'
import { sampleLesson } from '../testing/sampleLesson.ts'
import { applyLessonMessage } from './applyLessonMessage.ts'
import { joinTexts } from './joinTexts.ts'
import type { LessonMessage } from './LessonMessage.ts'

const again = Array.from({ length: 1000 }, () => ({
  id: 'one',
  blob: [{ property: 'content', old: 'a', value: 'b' }],
}))

test.each<LessonMessage>([
  { type: 'componentBatchUpdate', data: { components: again } },
  { type: 'lessonThemeUpdate', data: { componentBlobChanges: again } },
])('a short message that names a long text again and again makes no endless one: $type', (message) => {
  const blob = [{ property: 'content', value: 'A long chapter. '.repeat(5000) }]
  const lesson = applyLessonMessage(sampleLesson(), { type: 'componentUpdate', data: { id: 'one', blob } })
  const joined = joinTexts(lesson, message, ({ present, written }) => present + written)
  // The text has 16 × 5000 = 80,000 characters, so 50 entries reach the limit of 4,000,000. Each
  // carries it twice, about 8,000,000 in all; the other 950 stay short.
  expect(JSON.stringify(joined).length).toBeLessThan(10_000_000)
})
