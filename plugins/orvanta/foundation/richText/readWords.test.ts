// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { parseHtml } from '../utils/parseHtml.ts'
import { readWords } from './readWords.ts'

test('a long text is read at once, with its paragraphs apart', () => {
  // Ends in a full stop, so the single space expected between two paragraphs can only come from
  // the block boundary.
  const paragraph = 'Once upon a time there was a class.'.repeat(150)
  const book = parseHtml(`<p>${paragraph}</p>`.repeat(1000))
  const start = performance.now()
  const words = readWords(book)
  // Over five million letters: work that grew with all the words read so far would go past this
  // limit.
  expect(performance.now() - start).toBeLessThan(5000)
  expect(words).toBe(Array(1000).fill(paragraph).join(' '))
})
