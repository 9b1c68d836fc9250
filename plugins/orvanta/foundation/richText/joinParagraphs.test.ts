/*
 * Checks that a tag without an end doesn't glue the paragraphs behind it together, which would
 * repeat `See you` when both versions of the changed one stay, stored before sent.
 */
import { expect, test } from 'vitest'
import { joinParagraphs } from './joinParagraphs.ts'

test.each(['<br>', '<br />', '<img src="/a.png">'])(
  'behind a paragraph with %s, two versions of another double no others',
  (sign) => {
    const text = (words: string) => `<p>Dear${sign}all</p>${words}<p>See you</p>`
    const [loaded, sent, stored] = ['<p>Red</p>', '<p>Blue</p>', '<p>Green</p>'].map(text) as [string, string, string]
    expect(joinParagraphs({ loaded, sent, stored })).toBe(text('<p>Green</p><p>Blue</p>'))
  },
)
