// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { builtInName, sortByBuiltInName } from './builtInName.ts'
import { formatLocale } from './formatLocale.ts'
import { Localization } from './Localization.ts'

test('built-in names are shown and sorted in the language of the page', async () => {
  // `builtInName` needs both: `formatLocale` reads this attribute, and `initialize` fills the
  // lists in `lang.names`.
  document.documentElement.lang = 'de'
  await Localization.initialize('de')
  const names = ['Mathematics', 'Germany', 'British English', 'Our own role', 'constructor']
  // A name found nowhere comes back as it is. "constructor" does too, as `Object.hasOwn` passes
  // over what the lists inherit.
  expect(names.map(builtInName)).toEqual([
    'Mathematik',
    'Deutschland',
    'Englisch (Vereinigtes Königreich)',
    'Our own role',
    'constructor',
  ])

  const subjects = ['Other', 'French', 'German', 'World History'].map((title) => ({ title }))
  // The German names decide the order, but "Other" goes last whatever it is called.
  expect(sortByBuiltInName(subjects).map(({ title }) => title)).toEqual(['German', 'French', 'World History', 'Other'])
})

test.each(['th', 'ar-EG', 'zh-TW', 'no such language'])(
  '%s counts the years in Latin digits from the same year',
  (language) => {
    // Thai would otherwise write the Buddhist year, 2026 + 543 = 2569. The last name is no valid
    // tag and falls back to "en-US".
    expect(new Date(2026, 5, 1).toLocaleDateString(formatLocale(language))).toContain('2026')
  },
)
