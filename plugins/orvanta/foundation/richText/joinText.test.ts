/*
 * Checks `changeStanding` as the way `joinWords` settles a clash, with the stored words as
 * fallback where it finds no place for the sent change.
 */
import { expect, test } from 'vitest'
import { changeStanding, joinWords } from './joinText.ts'

test.each([
  ['their words stay, though they begin like ours', 'We go by bus', 'We go', 'We go by tram by bus', 'We go by tram'],
  ['where both have changed a word, theirs stays', 'a red bus', 'a blue bus', 'a green bus', 'a green bus'],
  ['ours go from behind a word of theirs', 'We go by bus', 'We go', 'We ride by bus', 'We ride'],
  ['their word stays whole, though it has ours within it', 'the pen', 'a pen', 'their pen', 'their pen'],
  ['a word of ours that they have written elsewhere stays', 'Ada Cem', 'Ada Ben', 'Cem Ada Ben', 'Cem Ada Ben'],
])('of a change that is taken back, %s', (_, loaded, sent, stored, joined) => {
  // With red, blue and green, `red` no longer stands in the stored words, so `changeStanding`
  // gives nothing and `green` stays.
  expect(joinWords({ loaded, sent, stored }, (clash) => changeStanding(clash) ?? clash.stored)).toBe(joined)
})
