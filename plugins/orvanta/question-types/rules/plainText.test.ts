import { expect, test } from 'vitest'
import { titleText } from './plainText.ts'

test('a title keeps small digits, which mean another number on the line', () => {
  expect(titleText('<p>What is 5<sup>2</sup> + <b>CO<sub>2</sub></b>, Na<sup>+</sup> and x<sup>n</sup>?</p>')).toBe(
    'What is 5² + CO₂, Na⁺ and xn?',
  )
})
