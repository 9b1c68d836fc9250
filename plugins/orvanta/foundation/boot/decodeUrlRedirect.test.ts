/*
 * Checks which escaped addresses are worth a second load, and which must stay.
 */
import { expect, test } from 'vitest'
import { findPlainAddress } from './decodeUrlRedirect.ts'

const APP = 'https://school.example/orvanta/'

test.each([
  ['an escaped slash', '#!/drive%2Fmaths', '#!/drive/maths'],
  ['a mark that was escaped twice', '#!/login%252Fnext', '#!/login/next'],
  ['an escaped "#"', '%23!/class', '#!/class'],
  ['a blank, which stays an escape', '#!/card%20view', undefined],
  ['a letter beyond English', '#!/caf%C3%A9', undefined],
  ['a "%" of its own', '#!/100%25', undefined],
  ['"nodecode"', '#!/drive%2Fmaths?nodecode', undefined],
])('an address with %s', (_, hash, plain) => {
  expect(findPlainAddress(APP + hash)).toBe(plain && APP + plain)
})

// As written, the host is school.example and the rest before "@" a user name. Unescaped, the slash
// ends the host at evil.example, so the origins differ.
test('never leads to another host', () => {
  expect(findPlainAddress('https://evil.example%2F@school.example/orvanta/')).toBeUndefined()
})
