// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { TYPED_FORMULAS } from './TYPED_FORMULAS.ts'

// Outside of a browser the library's name leads to a part of it that has no field.
vi.mock('mathlive', () => vi.importActual('../../../../../node_modules/mathlive/mathlive.min.mjs'))
Object.assign(document, { fonts: { ready: Promise.resolve() } })

/**
 * Imported here and not at the top, as static imports run before any statement and the library
 * would load before document.fonts is set.
 */
const { MathFieldInterface } = await import('./MathFieldInterface.ts')
const holder = document.body.appendChild(document.createElement('div'))
/**
 * Shared by the tests below, which therefore set its text first. It stays the holder's first child
 * even when a later test appends a second field.
 */
const field = MathFieldInterface.MathField(holder)

test.each(Object.entries(TYPED_FORMULAS))('%s is written as it is meant', (typed, latex) => {
  field.latex('')
  field.type(typed)
  expect(field.latex()).toBe(latex)
})

test.each([
  ['en', '(1/2,3/4)', '\\left(\\frac12,\\frac34\\right)'],
  ['de', '(1,5/2|3)', '\\left(\\frac{1{,}5}{2}|3\\right)'],
])('in %s, the commas of %s are read as that language writes numbers', (language, typed, latex) => {
  // Set only while typing and reset before the check, so that a failure can't carry the language
  // into later tests. In German the comma of 1,5 belongs to the number; in English it parts 1/2
  // from 3/4.
  document.documentElement.lang = language
  field.latex('')
  field.type(typed)
  document.documentElement.lang = ''
  expect(field.latex()).toBe(latex)
})

test.each([
  ['x^2 + 1', 'x^2+1'],
  ['1 0 x^2 8 \\times 2', '10^8\\times2'],
  ['2 \\pi r', '2\\pi r'],
  ['5 + - 3', '5+-3'],
  ['2 \\times x^{2}_y 1', '2\\times x_1^2'],
  ['a x^2 backspace backspace b', 'ab'],
  ['e x^2 backspace x', 'e^{x}'],
  ['1 0 x^2 backspace - 3', '10^{-3}'],
  ['r x^2 h', 'r^2h'],
  ['F e x^2 3 +', 'Fe^{3+}'],
  ['H x_y 2 O', 'H_2O'],
  ['3 \\frac{x}{y} 5 right 7 right + 1', '3\\frac57+1'],
  ['(...) 1 / 2 right x', '\\left(1/2\\right)x'],
  ['\\sqrt[n]{x} 3 right 8', '\\sqrt[3]{8}'],
  ['\\cos\\left(\\right) x', '\\cos\\left(x\\right)'],
])('the keys %s write no letter that was not pressed', (keys, latex) => {
  field.latex('')
  // Only right and backspace are keystrokes; the rest is written as a keypad would. In 1 0 x^2 8
  // \times 2 the x^2 gives just its power to the 10, the 8 fills it, and \times leaves it again.
  for (const key of keys.split(' ')) key === 'right' || key === 'backspace' ? field.keystroke(key) : field.write(key)
  expect(field.latex()).toBe(latex)
})

// The cursor has to return into the part it had left: in 3/4 + two backspaces take the plus and
// the 4, and the 5 lands below the stroke again. A command that a blank has ended goes as one
// sign, while an unfinished \m goes letter by letter.
test.each([
  ['x^2+', 2, '3+1', 'x^3+1'],
  ['3/4 +', 2, '5 +1', '\\frac35+1'],
  ['1/(x+1)+', 3, '2)+1', '\\frac{1}{x+2}+1'],
  ['x+\\mu ', 1, 'b', 'x+b'],
  ['x+\\m', 2, 'y', 'x+y'],
])('%s is corrected by %i backspaces and %s', (typed, backspaces, rest, latex) => {
  field.latex('')
  field.type(typed)
  for (let left = backspaces; left > 0; left--) field.keystroke('backspace')
  field.type(rest)
  expect(field.latex()).toBe(latex)
})

test.each([
  ['x=5', 0, ' ', 'x='],
  ['2\\left(x\\right)', 1, '+f(1))/3+', '\\frac{2\\left(x+f\\left(1\\right)\\right)}{3}'],
])(
  'in the stored %s, %i steps from its end, %s is typed and its last sign taken back',
  (stored, steps, typed, latex) => {
    field.latex(stored)
    // One step left of 2(x) stands before the closing bracket. There +f(1) is added, the next
    // bracket leaves the one already there, and /3 takes the whole product above its stroke.
    for (let left = steps; left > 0; left--) field.keystroke('left')
    field.type(typed)
    field.keystroke('backspace')
    expect(field.latex()).toBe(latex)
  },
)

test.each([
  ['x^2', 'x^3'],
  ['\\frac{a}{12}', '\\frac{a}{13}'],
])('the last sign of the stored %s is taken back at once', (stored, latex) => {
  field.latex(stored)
  // Nothing is typed or moved in between: the backspace itself must reach into the power or below
  // the stroke and stay there, so that 12 becomes 13.
  field.keystroke('backspace')
  field.type('3')
  expect(field.latex()).toBe(latex)
})

test.each(['\\frac{x}{y}', '\\sqrt[n]{x}', '(...)', '\\sin\\left(\\right)', '\\int_{x}^{y}z', '/'])(
  'once its first place is emptied, a backspace takes back all that %s has written',
  (key) => {
    field.latex('5+')
    key === '/' ? field.type(key) : field.write(key)
    field.type('3')
    // The first backspace takes the 3, the second the emptied rest. The 7 then shows that the
    // cursor is back behind the plus.
    field.keystroke('backspace')
    field.keystroke('backspace')
    field.type('7')
    expect(field.latex()).toBe('5+7')
  },
)

// Five steps left in 2x+3-4 stand between the 2 and the x, and three steps right pass x+3 before
// the bracket is closed. The second row goes one step further than it has signs, and the bracket
// still closes behind the 3.
test.each([
  ['2x+3-4', 'left left left left left ( right right right )/2', '\\frac{2\\left(x+3\\right)}{2}-4'],
  ['x+3', 'left left left ( right right right right )/2', '\\frac{\\left(x+3\\right)}{2}'],
])('brackets are put around what stands there already: %s, %s', (stored, steps, latex) => {
  field.latex(stored)
  for (const step of steps.split(' ')) step === 'left' || step === 'right' ? field.keystroke(step) : field.type(step)
  expect(field.latex()).toBe(latex)
})

// Brackets come only where the power would otherwise hold for the last part alone: a single x
// needs none, nor does what goes above a stroke. (x)(y) begins and ends with a bracket, but these
// are no pair, so it gets its own.
test.each([
  ['x+1', '^2', '\\left(x+1\\right)^2'],
  ['2x', '²', '\\left(2x\\right)^2'],
  ['\\left(x\\right)\\left(y\\right)', '^2', '\\left(\\left(x\\right)\\left(y\\right)\\right)^2'],
  ['x', '^2', 'x^2'],
  ['x+1', '/2', '\\frac{x+1}{2}'],
])('all of %s was chosen, and %s is meant for it', (stored, typed, latex) => {
  field.latex(stored)
  // Select all is found by keyCode, not by key, and needs ctrlKey or metaKey.
  holder.firstElementChild!.dispatchEvent(new KeyboardEvent('keydown', { key: 'a', keyCode: 65, ctrlKey: true }))
  for (const sign of typed) field.type(sign)
  expect(field.latex()).toBe(latex)
})

test('a key ends the command that was being typed', () => {
  field.latex('')
  field.type('x+\\alpha')
  // The open command is ended first, so \alpha is there to be raised and x^2 adds only its power.
  field.write('x^2')
  expect(field.latex()).toBe('x+\\alpha^2')
})

test.each([
  ['', '1/2-', 1, '\\frac{1}{23}+4'],
  ['5x', '/2', 2, '5x3+4'],
])('behind "%s%s", what follows %i undone steps is read with what stands there', (stored, typed, steps, latex) => {
  field.latex(stored)
  // Typed one by one, so that each sign can be undone by itself. Undoing the minus of 1/2- leads
  // back below the stroke, where the 3 joins the 2 to make 23.
  for (const sign of typed) field.type(sign)
  for (let left = steps; left > 0; left--)
    holder.firstElementChild!.dispatchEvent(new KeyboardEvent('keydown', { key: 'z', keyCode: 90, ctrlKey: true }))
  field.type('3+4')
  expect(field.latex()).toBe(latex)
})

test('Tab leads from one open place to the next, and then out of the field', () => {
  field.latex('')
  field.write('\\frac{x}{y}')
  // dispatchEvent returns false once the default is prevented, so true here means that Tab stayed
  // in the field. Without cancelable, preventDefault would do nothing.
  const leadOn = (shiftKey = false) =>
    !holder.firstElementChild!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Tab', shiftKey, cancelable: true }))
  // Forward and back again, so the 3 goes above the stroke. After the 4 no place is open, and the
  // last Tab is left to the browser.
  const hasLed = [leadOn(), leadOn(true)]
  field.type('3')
  hasLed.push(leadOn())
  field.type('4')
  expect([field.latex(), ...hasLed, leadOn()]).toEqual(['\\frac34', true, true, true, false])
})

test('only a changed formula is told, as an old one is spelled otherwise', () => {
  const edit = vi.fn()
  const { latex, keystroke } = MathFieldInterface.MathField(holder, { handlers: { edit } })
  // Setting the text also remembers how the field spells it, so x^{2} read back as x^2 is no edit,
  // and neither is a step of the cursor.
  latex('x^{2}')
  keystroke('left')
  expect(edit).not.toHaveBeenCalled()
  keystroke('backspace')
  expect(edit).toHaveBeenCalled()
})

// A line break parts two equations with a semicolon, but joins lines where one ends or the next
// begins with an operator.
test.each([
  ['E₁ = ½ m·v²/10⁻³ + \n(a+b)/2 ', 'E_1=\\frac12m\\cdot\\frac{v^2}{10^{-3}}+\\frac{a+b}{2}'],
  ['𝐸 = ℎ𝑓\nx_1=2\r\nx_2=𝟑', 'E=hf;x_1=2;x_2=3'],
  ['x =\n3\n+ y = 5', 'x=3+y=5'],
])('the pasted %j is written as if it were typed', (pasted, latex) => {
  field.latex('')
  // The paste handler only calls getData, so a plain event with this object is enough.
  const clipboardData = { getData: () => pasted }
  holder.firstElementChild!.dispatchEvent(Object.assign(new Event('paste'), { clipboardData }))
  expect(field.latex()).toBe(latex)
})
