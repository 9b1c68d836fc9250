/*
 * Runs typeset and readableLatex against KaTeX itself. The checks ask only whether markup comes
 * back, or look for a telling piece of it, so the exact markup may change without breaking them.
 */
import { expect, test } from 'vitest'
import { FORMULA_KEYS, SPACE } from './FORMULA_KEYS.ts'
import { readableLatex } from './readableLatex.ts'
import { typeset } from './typeset.ts'

test('every key of the keypad can be typeset', () => {
  // Filtering down to the failures makes a broken key show up by its LaTeX in the message.
  expect([...Object.values(FORMULA_KEYS).flat(2), SPACE].filter((latex) => !typeset(latex))).toEqual([])
})

test.each([
  '5\\euro',
  'f^{\\doubleprime}\\left(x\\right)',
  'y^{\\prime}^{\\prime}^{\\prime}+y=0',
  'a:b\\Colon c:d',
  '2+2\\questeq5',
  '\\left\\lbrace x\\,\\middle{\\vert}\\,x>2\\right\\rbrace',
  '\\begin{align*}a&=b\\\\c&=d\\end{align*}',
])('%s, as the formula field or a web page writes it, can be typeset', (latex) => {
  expect(typeset(latex)).toBeDefined()
})

test('a typed ~ is a sign of its own, and none over the next letter', () => {
  expect(typeset('A\\~B')).toContain('∼')
})

test('a formula neither links nor loads', () => {
  const markup = typeset('\\href{javascript:go()}{a}\\includegraphics{https://example.org/a.png}<script>')
  expect(markup).not.toMatch(/<(a|img|script)\b/)
})

test('a formula that would hold the page up stays as its source', () => {
  // 908 characters that would expand to 200 × 500 = 100,000 letters.
  const bomb = `\\def\\a{${'x'.repeat(500)}}${'\\a'.repeat(200)}`
  const tags = `\\tag{${'x'.repeat(400)}}${'\\df@tag'.repeat(60)}`
  // \defx passes the pattern for defining commands, as a letter follows \def; it comes back
  // undefined because KaTeX throws on a command it doesn't know.
  const shown = [bomb, bomb.replace('\\def', '\\newcommand '), tags, 'x'.repeat(100_000), '\\defx'].map((latex) =>
    typeset(latex),
  )
  expect(shown).toEqual([undefined, undefined, undefined, undefined, undefined])
  expect(typeset('\\begin{aligned}a&=\\frac{b}{c}\\\\&\\equiv d\\bmod e\\end{aligned}')).toContain('katex')
})

test.each([
  ['\\frac{1}{\\placeholder{}}', '\\frac{1}{}'],
  ['x^\\placeholder{}+1', 'x^{}+1'],
  ['\\pi\\placeholder{}r', '\\pi r'],
])('the open place in %s is left empty', (latex, readable) => {
  expect(readableLatex(latex)).toBe(readable)
  expect(typeset(readable)).toBeDefined()
})
