/*
 * Guards plainText against slow reading and long output when accents pile up.
 */
import { expect, test } from 'vitest'
import { plainText } from './plainText.ts'

test('a letter with endless accents is read at once', () => {
  expect(plainText(`<p>a${'\u0301'.repeat(100_000)}${'\u0316'.repeat(100_000)}</p>`).length).toBeLessThan(12)
})
