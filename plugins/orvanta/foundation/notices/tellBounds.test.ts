// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { lang } from '../locale/lang.ts'
import { clearNotices } from './showNotice.ts'
import { tellBounds } from './tellBounds.ts'

// The listeners sit on the window, so one call serves every test, although each replaces the
// content of the body.
tellBounds()
Object.assign(lang, { bank: { tooLong: 'Use at most {0} characters.' } })
beforeEach(clearNotices)

const told = () => document.querySelector('.ov-notice')?.textContent ?? ''

test.each<[string, string, InputEventInit, boolean]>([
  ['the end of a pasted text', '<textarea maxlength="10">12345678</textarea>', { data: 'abc' }, true],
  ['nothing while there is room', '<textarea maxlength="10">12345678</textarea>', { data: 'ab' }, false],
  ['nothing where it replaces enough', '<input maxlength="10" value="[12345678]">', { data: '0123456789' }, false],
  ['a line more', '<textarea maxlength="8">12345678</textarea>', { inputType: 'insertLineBreak' }, true],
  ['nothing when Enter sends a form', '<input maxlength="3" value="123">', { inputType: 'insertLineBreak' }, false],
  [
    'nothing of a letter taken away',
    '<input maxlength="3" value="1234">',
    { inputType: 'deleteContentBackward' },
    false,
  ],
  ['nothing of a word that isn’t done', '<input maxlength="3" value="123">', { data: 'abc', isComposing: true }, false],
  ['nothing without a bound', '<input value="12345678">', { data: 'abc' }, false],
])('tells of %s', (_, html, init, isTold) => {
  document.body.innerHTML = html
  const field = document.querySelector<HTMLInputElement>('input, textarea')!
  // A bracket at the start marks a value to be selected whole: its 10 characters are replaced by
  // 10 others, and 10 - 10 + 10 still fits.
  const isSelected = field.value.startsWith('[')
  field.setSelectionRange(isSelected ? 0 : field.value.length, field.value.length)
  // A case's own `inputType` comes last and wins over `insertText`. The event doesn't change the
  // value, so the sum starts from the old one: 8 + 3 = 11 is over 10, 8 + 2 = 10 is not.
  field.dispatchEvent(new InputEvent('beforeinput', { bubbles: true, inputType: 'insertText', ...init }))
  expect(told()).toBe(isTold ? `Use at most ${field.maxLength} characters.` : '')
})

test.each([
  ['that was cut when it was done', 'Ida Rosal', 'Rosalinde', true],
  ['that just fits', 'Ida Rosal', 'Rosal', false],
  ['that was taken back', 'Ida Rosal', '', false],
])('tells of a composed word %s', (_, value, data, isTold) => {
  document.body.innerHTML = `<input maxlength="9" value="${value}">`
  const field = document.querySelector('input')!
  field.setSelectionRange(value.length, value.length)
  // The value already has the 9 characters allowed. It doesn't end with "Rosalinde", so the word
  // counts as cut and is judged as 10; it does end with "Rosal", and with the empty text, and is
  // judged as 9.
  field.dispatchEvent(Object.assign(new Event('compositionend', { bubbles: true }), { data }))
  expect(told()).toBe(isTold ? 'Use at most 9 characters.' : '')
})
