/*
 * Checks that a bar with one name and a bar with none both get one name column, 150 wide.
 */
import { expect, test } from 'vitest'
import { widthsOfBars } from './barWidths.ts'

test('with names, an option that nobody has chosen is as wide as one that has been chosen', () => {
  const column = (label: string, names: string[]) => ({ id: label, label, names, count: names.length, color: '' })
  const [chosen, free] = widthsOfBars([column('A', ['Ada Berg']), column('B', [])], true)
  expect(free).toBe(chosen)
})
