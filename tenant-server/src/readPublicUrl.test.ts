/*
 * Checks which typed addresses become the start of links: spaces and a final slash go, while an
 * address without http(s) or with a path throws.
 */
import { expect, test } from 'vitest'
import { readPublicUrl } from './readPublicUrl.ts'

test.each([
  ['https://hill.school.org/', 'https://hill.school.org'],
  [' http://10.0.0.7:4101', 'http://10.0.0.7:4101'],
  ['hill.school.org', undefined],
  ['hill.school.org:4101', undefined],
  ['https://hill.school.org/orvanta/', undefined],
])('of "%s" links begin with %s', (typed, address) => {
  if (address) expect(readPublicUrl(typed)).toBe(address)
  else expect(() => readPublicUrl(typed)).toThrow('--public-url')
})
