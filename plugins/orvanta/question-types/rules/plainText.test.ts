import { expect, test } from 'vitest'
import { plainText, titleText } from './plainText.ts'

test('a title keeps small digits, which mean another number on the line', () => {
  expect(titleText('<p>What is 5<sup>2</sup> + <b>CO<sub>2</sub></b>, Na<sup>+</sup> and x<sup>n</sup>?</p>')).toBe(
    'What is 5² + CO₂, Na⁺ and xn?',
  )
})

test('a letter with endless accents is read at once', () => {
  expect(plainText(`<p>a${'\u0301'.repeat(100_000)}${'\u0316'.repeat(100_000)}</p>`).length).toBeLessThan(12)
})
