// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { HtmlSanitizer } from '../utils/HtmlSanitizer.ts'
import { parseHtml } from '../utils/parseHtml.ts'

// The joined word with its `!` has 1201 signs and parts into 500, 500 and 201. With `Look: `
// before them that makes four pieces, so three `wbr` between. The gene has 900 letters, but `GG`
// breaks it.
test.each([
  ['a word of joined letters without end', `Look: ${'بسم'.repeat(400)}!`, 3],
  ['a long page of usual words', 'Once upon a time there was a class. '.repeat(200), 0],
  ['a page in a script without spaces', '木火，水'.repeat(300), 0],
  ['a gene', 'GATTACAGG'.repeat(100), 0],
])('a browser shapes %s in as few pieces as it can', (_, text, parted) => {
  const shown = parseHtml(HtmlSanitizer.sanitize(`<p>${text}</p>`))
  expect([shown.querySelectorAll('wbr').length, shown.textContent]).toEqual([parted, text])
})
