import { expect, test } from 'vitest'
import { toShownCard } from './shownCard.ts'

test('a card is refused whose texts are too much for a page together', () => {
  const content = `<table><tr>${'<td colspan="100"></td>'.repeat(10)}</tr>${'<tr></tr>'.repeat(9)}</table>`
  const withTables = (count: number) => ({
    components: Array.from({ length: count }, (_, at) => ({ id: `a${at}`, type: 'text', blob: { content } })),
  })
  expect(toShownCard(withTables(1)).components).toHaveLength(1)
  expect(() => toShownCard(withTables(3))).toThrow('error.invalid.request')
})
