/*
 * Checks which name wins in each place and when the fallback steps in.
 */
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import core from '#strings/en-US/core.json'
import { UserNameFormatter } from './UserNameFormatter.ts'

// The formatter reads its fallback from `lang.core` at the time of the call, so the texts must be
// there first.
Object.assign(lang, { core })

const all = {
  displayName: 'Ms Lee',
  publicName: 'Lee Maths',
  companyName: 'Lee Ltd',
  firstName: 'Ann',
  lastName: 'Lee',
}
const fallback = 'Orvanta user'

// Half a name isn't a full one: 'Ann' alone gives the fallback in PUBLIC, yet is enough in
// GREETING. An empty last name counts as missing.
test.each([
  ['PUBLIC', all, 'Lee Maths'],
  ['PUBLICPROFILE', all, 'Lee Ltd'],
  ['PRIVATE', all, 'Ms Lee'],
  ['GREETING', all, 'Ms Lee'],
  ['PUBLIC', { firstName: 'Ann', lastName: 'Lee' }, 'Ann Lee'],
  ['PUBLIC', { firstName: 'Ann' }, fallback],
  ['PRIVATE', { firstName: 'Ann', lastName: '' }, fallback],
  ['GREETING', { firstName: 'Ann' }, 'Ann'],
  ['ELSEWHERE', all, fallback],
  ['PUBLIC', undefined, fallback],
])('%s %o', (location, profile, name) => {
  expect(UserNameFormatter.getAppropriateUserName(location, profile)).toBe(name)
})
