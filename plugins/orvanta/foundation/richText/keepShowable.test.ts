// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { convertFromHTML } from '#ui-kit/rich-text/core/convertFromHTML.ts'
import { HtmlSanitizer } from '../utils/HtmlSanitizer.ts'
import { parseHtml } from '../utils/parseHtml.ts'

test('what an attribute has a browser draw is no longer than a page can lay out in a narrow place', () => {
  // 60,000 letters without a space, so there is no place to break the line.
  const endless = 'بسم'.repeat(20_000)
  const blank = `<input class="cloze-prompt" type="button" value="${endless}">`
  const html = `<p data-placeholder="${endless}">A <img src="leaf.png" alt="${endless}"> ${blank}</p>`
  // Both ways into a page are held to the limit, the cleaned HTML and the editor's own form as
  // JSON. The endless word stands in three attributes, so a single one left whole would already
  // exceed 2000.
  for (const shown of [HtmlSanitizer.sanitize(html), JSON.stringify(convertFromHTML(html))]) {
    expect(shown).toContain('leaf.png')
    expect(shown.length).toBeLessThan(2000)
  }
  // About 1,300 letters, but with spaces between them: length alone must not shorten a
  // description.
  const described = `alt="${'A red leaf on the ground. '.repeat(50).trim()}"`
  expect(HtmlSanitizer.sanitize(`<p><img src="leaf.png" ${described}></p>`)).toContain(described)
})

const tableOf = (...rows: string[]) =>
  `<table style="border-collapse: collapse"><tbody>${rows.map((cells) => `<tr>${cells}</tr>`).join('')}</tbody></table>`

test("a table's cells have dashed lines of their own, as shared ones are drawn far beyond the view", () => {
  const shown = (line: string) => HtmlSanitizer.sanitize(tableOf(`<td style="border: 1px ${line} red">a</td>`))
  expect(shown('dashed')).toContain('border-collapse: separate')
  expect(shown('Dotted')).toContain('border-collapse: separate')
  // Only the table inherits here and the dashes belong to the element around it, so no cell names
  // a dashed line itself.
  const inherited = tableOf('<td>a</td>').replace('collapse"', 'collapse; border: inherit"')
  expect(HtmlSanitizer.sanitize(`<div style="border: 3px dashed red">${inherited}</div>`)).toContain('separate')
  expect(shown('solid')).toContain('border-collapse: collapse')
  // "inherit" counts only within the border's own declaration, not in one for the font that
  // follows it.
  expect(shown('solid; font-family: inherit; color:')).toContain('border-collapse: collapse')
})

test('between two cells with dashed lines there is one, as in any table', () => {
  const cell = '<td style="border: 1px dashed red">a</td>'
  const tall = cell.replace('<td', '<td rowspan="2"')
  const blank = '<td style="border: none">a</td>'
  // The third row has one cell, as the tall one above still fills its first column. That cell must
  // drop its line before it though no cell precedes it in its row.
  const shown = parseHtml(HtmlSanitizer.sanitize(tableOf(cell + cell, tall + cell, cell, blank + cell)))
  // Only widths are read, so the cell with "border: none" still counts as having a line before it.
  // Its right neighbour keeps its own, as nothing else draws one there.
  const linesOf = ({ style }: HTMLElement) =>
    [style.borderBlockStartWidth !== '0px' && 'above', style.borderInlineStartWidth !== '0px' && 'before'].filter(
      Boolean,
    )
  expect(Array.from(shown.querySelectorAll('td'), linesOf)).toEqual([
    ...[['above', 'before'], ['above']],
    ...[['before'], []],
    [],
    ...[['before'], ['before']],
  ])
})
