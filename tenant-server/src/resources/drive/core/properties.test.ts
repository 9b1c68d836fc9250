import { expect, test } from 'vitest'
import { readProperties } from './properties.ts'

test('a typed description stays as it is, and a long one with markup is rich text that a page can show', () => {
  const read = (description: string) => readProperties({ description }).description
  const bold = Array.from({ length: 190 }, (_, index) => `<b title="${index}">`).join('')
  const typed = ['Use <b> and <form>.', `If a<b and c>d. ${'Why? '.repeat(1000)}`]
  expect(typed.map(read)).toEqual(typed)
  expect(read(`<p>${'Water. '.repeat(500)}</p><script>run()</script>`)).toBe(`<p>${'Water. '.repeat(500)}</p>`)
  expect(() => read(`<p>${bold}${'<p>a'.repeat(2000)}`)).toThrow('error.invalid.request')
})
