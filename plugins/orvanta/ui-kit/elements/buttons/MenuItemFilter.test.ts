/*
 * Checks which menu entries the filter keeps, and that one list can serve several contexts.
 */
import { expect, test } from 'vitest'
import { type MenuItem, MenuItemFilter } from './MenuItemFilter.ts'

const header = { text: 'Title', header: true }
const separator = { text: '-' }
const a = { text: 'A' }
const b = { text: 'B' }

// In the first row the leading separator goes, then the header and the separator at the end, and
// the double shrinks to one. In the last, capable returns 1, but only true admits.
test.each<[string, MenuItem[], string]>([
  ['ends and doubles', [separator, a, separator, separator, b, separator, { text: 'End', type: 'header' }], 'A - B'],
  ['nothing after a header', [header, separator, a], 'Title - A'],
  ['headers that name nothing', [header, header], ''],
  ['what is not allowed', [{ text: 'No', permission: false }, a, { text: 'Truthy', capable: () => 1 }], 'A'],
])('leaves out %s', (_, items, texts) => {
  // Splitting an empty string would give one empty text, not an empty list.
  expect(MenuItemFilter.filter(items).map(({ text }) => text)).toEqual(texts ? texts.split(' ') : [])
})

// The first call overwrites text with a string; the second works from the function kept as textFn.
test('computes texts and icons afresh for each context', () => {
  const items: MenuItem[] = [
    { text: ({ name }: { name: string }) => `Open ${name}`, icon: ({ kind }: { kind: string }) => `p-icon-${kind}` },
  ]
  expect(MenuItemFilter.filter(items, { name: 'Angles', kind: 'photo' })[0]).toMatchObject({ text: 'Open Angles' })
  expect(MenuItemFilter.filter(items, { name: 'Circles', kind: 'film' })[0]).toMatchObject({
    text: 'Open Circles',
    icon: 'p-icon-film',
  })
})
