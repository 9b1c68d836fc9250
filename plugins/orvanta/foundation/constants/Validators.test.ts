/*
 * Pins down what the checks of typed input accept and refuse, including values that are no
 * strings, and that combined checks stop at the first failure.
 */
import { expect, test, vi } from 'vitest'
import { Validators } from './Validators.ts'

// The second row has two Cyrillic letters. It passes only because `readClassCode` runs before the
// pattern, which knows just Latin capitals and digits.
test.each([
  ['aB3x9', true],
  ['\u0430\u04123x9', true],
  ['aB3x', false],
  ['aB3x99', false],
  ['aB-x9', false],
  [12345, false],
])('%j as a class code: %s', (value, valid) => {
  expect(Validators.isValidClassCode(value)).toBe(valid)
})

// Empty entries are skipped inside a list, so an empty list passes, but an empty text on its own
// fails.
test.each([
  ['maya.lindqvist@school.example', true],
  ['"maya l"@school.example', true],
  ['maya@[10.0.0.12]', true],
  ['maya@school.e', false],
  ['maya@school', false],
  ['maya..l@school.example', false],
  ['maya l@school.example', false],
  [['maya@school.example', '', undefined], true],
  [['maya@school.example', 'maya'], false],
  [[], true],
  ['', false],
])('%j as an e-mail address: %s', (value, valid) => {
  expect(Validators.email(value)).toBe(valid)
})

// These 40,001 characters fit the part before the @ and then lack one. Dots can't belong to the
// runs between them, so there is just one way to split the text and little to retry.
test('a long text that is no address is judged at once', () => {
  const start = performance.now()
  expect(Validators.email(`${'a.'.repeat(20_000)}!`)).toBe(false)
  expect(performance.now() - start).toBeLessThan(500)
})

test('all checks run in order up to the first that fails', () => {
  const pass = () => true
  const last = vi.fn(pass)
  // The failure sits inside a nested list and must still keep `last` from running.
  expect(Validators.all(pass, [pass, () => false], last)).toBe(false)
  expect(last).not.toHaveBeenCalled()
  expect([Validators.all(), Validators.all(pass, [last])]).toEqual([true, true])
})
