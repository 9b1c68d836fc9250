/*
 * Seeds one school twice, the second time with one more basic, and reads from the recorded calls
 * that the first basic ran only once.
 */
import { expect, test } from 'vitest'
import { startTestServer } from '../testServer.ts'
import { seedSchoolBasics } from './schoolBasics.ts'

test('a school gets each basic once, also one that comes with a later version', async () => {
  const school = { ...(await startTestServer()), now: 0 }
  const given: string[] = []
  const first = { 'test bands': () => given.push('bands') }
  seedSchoolBasics(school, first)
  seedSchoolBasics(school, { ...first, 'test roles': () => given.push('roles') })
  expect(given).toEqual(['bands', 'roles'])
})
