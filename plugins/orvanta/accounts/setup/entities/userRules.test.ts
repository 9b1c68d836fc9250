/*
 * Runs findUserFaults over a table of accounts and compares the whole result, so an unexpected
 * extra fault fails a case just as a missing one does.
 */
import { expect, test } from 'vitest'
import { findUserFaults, type UserEntries } from './userRules.ts'

/**
 * Breaks no rule by itself, so each case names only the entries it changes.
 */
const STAFF: UserEntries = {
  apiType: 'staff',
  userName: 'noor',
  emailAddress: 'noor@school.example',
  hasPassword: true,
}
/**
 * 50 letters and the 15 characters of the domain make 65, which is over the limit of 50 for a name
 * that isn't the address.
 */
const LONG_ADDRESS = `${'a'.repeat(50)}@school.example`

// A row without a fourth value is tested as a school in the cloud.
test.each<[string, Partial<UserEntries>, object, isCloud?: boolean]>([
  ['a name of 2', { userName: 'ab' }, { username: 'usernameLength' }],
  ['a name of 50', { userName: 'a'.repeat(50) }, {}],
  ['a name of 51', { userName: 'a'.repeat(51) }, { username: 'usernameLength' }],
  ['a long address as the name', { userName: LONG_ADDRESS, emailAddress: LONG_ADDRESS }, {}],
  ['staff without an address', { emailAddress: ' ' }, { email: 'staffFields' }],
  ['the same on a local server', { emailAddress: '' }, {}, false],
  ['staff without a name there', { userName: '' }, { username: 'staffFieldsNotCloudy' }, false],
  ['a student with an address alone', { apiType: 'student', userName: '' }, {}],
  [
    'an active student with neither',
    { apiType: 'student', userName: '', emailAddress: '', userStatus: true },
    { activeUser: 'activeUser', username: 'studentFields', email: 'studentFields' },
  ],
  ['no password', { hasPassword: false }, { newPassword: 'passwordRequired' }],
  ['none for who signs in outside', { hasPassword: false, externallyAuthorized: true }, {}],
  [
    'a mistyped repetition',
    { password: 'pebble17', confirmPassword: 'pebble71' },
    { confirmPassword: 'passwordMatch' },
  ],
])('%s', (_, entries, faults, isCloud = true) => {
  expect(findUserFaults({ ...STAFF, ...entries }, isCloud)).toEqual(faults)
})
