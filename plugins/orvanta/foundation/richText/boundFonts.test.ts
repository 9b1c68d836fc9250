// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { HtmlSanitizer } from '../utils/HtmlSanitizer.ts'
import { mayLookUp } from './boundFonts.ts'

const textIn = (styles: string[]) => styles.map((style) => `<p style="${style}">a</p>`).join('')
/** Without the parts that a long text is laid out in. */
const show = (styles: string[]) => HtmlSanitizer.sanitize(textIn(styles)).replace(/<\/?div[^>]*>/g, '')
const numbered = (write: (index: number) => string) => Array.from({ length: 900 }, (_, index) => write(index))

// The names looked up are counted for the whole module, not for each text, so the steps of this
// test build on each other and must keep their order.
test('a page looks up only so many made-up fonts, and always those that people use', () => {
  const honest = ['font-family: Garamond, serif; font-size: 24px', "font-family: 'Times New Roman', Times"]
  const sizes = numbered((index) => `font-family: Garamond; font-size: ${index % 50}px`)
  expect(show([...honest, ...sizes])).toBe(textIn([...honest, ...sizes]))

  const made = show(numbered((index) => `font-family: q${index}; font-size: 30px`))
  // Garamond has taken one of the 40 places, so q0 to q38 fill the other 39. Later texts lose only
  // the font's name and keep their size.
  expect([made.match(/: q/g)!.length, made.match(/30px/g)!.length]).toEqual([39, 900])
  expect(show(numbered((index) => `--ov-marker-font-family: z${index}`))).not.toContain('z')
  // Thirteen names are more than a list may have, even if all are the same known one.
  expect(mayLookUp(Array(13).fill('Georgia').join())).toBe(false)
  // A comma in quotes parts no names.
  expect([mayLookUp('q1, "q2"'), mayLookUp('"q1, q2"')]).toEqual([true, false])

  const usual = ['font-family: Georgia', ...honest]
  expect(show(usual)).toBe(textIn(usual))
})

test('a text is drawn in the two weights that fonts have, whichever it names', () => {
  const honest = ['font-weight:bold;font-family:Georgia', 'font-weight: 400', 'font-weight: inherit']
  // A weight that needs no change is not written back, so even the missing blanks of the style
  // stay as they were.
  expect(show(honest)).toBe(textIn(honest))
  const weights = ['1', '500', '501', '600', '999', 'bolder', 'lighter']
  const drawn = show(weights.map((weight) => `font-weight: ${weight}`)).matchAll(/font-weight: (\w+)/g)
  expect(Array.from(drawn, ([, weight]) => weight)).toEqual(['400', '400', '700', '700', '700', 'bold', 'normal'])
})

test('a text keeps its languages, but not hundreds', () => {
  const french = '<p lang="fr">Bonjour</p>'
  expect(HtmlSanitizer.sanitize(french)).toBe(french)
  const made = HtmlSanitizer.sanitize(numbered((index) => `<p lang="a${index}">a</p>`).join(''))
  // French took the first of 20 places, so 19 of the 900 made-up languages fit. French stays
  // allowed afterwards.
  expect(made.match(/lang=/g)).toHaveLength(19)
  expect(HtmlSanitizer.sanitize(french)).toBe(french)
})
