/*
 * Calls the school routes as staff and students, on a test server that each test starts for
 * itself. The first test covers the keyword search and who may use it. The second saves choices
 * for two colleagues and reads the lists after each step, so its requests build on one another.
 */
import { expect, test } from 'vitest'
import type { SchoolRecord } from '../../../contract/schools.ts'
import { startTestServer, type TestAnswer } from '../../testServer.ts'

const names = ({ data }: TestAnswer) => (data as SchoolRecord[]).map(({ name }) => name)

test('staff find schools by name, city or postal code, and students find none', async () => {
  const { signIn } = await startTestServer()
  const ask = await signIn('teacher')
  // The accent and the capitals must not matter, and '%' finds nothing because it is compared as a
  // plain character, not as a wildcard.
  for (const [keywords, found] of [
    ['SCHOOL', ['Demo School', 'Riverside Middle School']],
    ['school, stíllwater', ['Riverside Middle School']],
    ['55109', ['Demo School']],
    ['%', []],
  ] as const) {
    expect(names(await ask('POST /school/findSchoolsByKeywords', { keywords }))).toEqual(found)
  }
  const student = await signIn('student1')
  expect((await student('POST /school/findSchoolsByKeywords', { keywords: 'school' })).status).toBe(403)
})

test('a school that two colleagues enter is one, and whoever has none counts to the first', async () => {
  const { signIn } = await startTestServer()
  const [teacher, colleague] = [await signIn('teacher'), await signIn('teacher2')]
  const first = await teacher('POST /profile/saveSchools', { schools: [{ name: 'Hill School', city: 'Dale' }] })
  const second = await colleague('POST /profile/saveSchools', { schools: [{ name: ' hill school', city: 'DALE' }] })
  expect(second.data).toEqual(first.data)

  const refused = await teacher('POST /profile/saveSchools', { schools: [{ id: 'unknown', name: 'Other' }] })
  expect(refused.status).toBe(400)
  // The refusal came before anything was set, so the earlier choice still stands.
  expect(names(await teacher('POST /school/getAllSchoolsByUserId', {}))).toEqual(['Hill School'])

  await teacher('POST /profile/saveSchools', { schools: [] })
  expect(names(await teacher('POST /profile/findSchools', {}))).toEqual([])
  // Only this route falls back to a school when none is chosen; findSchools answers the bare
  // choice.
  expect(names(await teacher('POST /school/getAllSchoolsByUserId', {}))).toEqual(['Demo School'])
})
