// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { readResetLink } from './ResetPassword.tsx'

test.each([
  ['#!/reset-password/u1/k1/more', { userId: 'u1', key: 'k1' }],
  ['#!reset-password/u1/k1', { userId: 'u1', key: 'k1' }],
  ['#/reset-password/u1', { userId: 'u1', key: '' }],
  ['#!/reset-password', { userId: '', key: '' }],
])('%s', (hash, link) => {
  expect(readResetLink(hash)).toEqual(link)
})
