/*
 * Exercises the public look-ups of learning standards through a started test server, asking as a
 * visitor who hasn't signed in. The tests follow the path of a picker: sets, the subsets of one
 * set, items by words and filters, then one item in full. Expected ids are computed from names
 * instead of being read back, so those names must match the seeded records.
 */
import { expect, test } from 'vitest'
import { SUBJECTS } from '#foundation/constants/SUBJECTS.ts'
import type { StandardItem } from '#foundation/records/Standard.ts'
import { startTestServer } from '../../testServer.ts'
import { fixedId } from '../referenceData/fixedId.ts'
import { starterStandardId } from './addStarterStandards.ts'
import { findStandardItems } from './findStandardItems.ts'

const SETS = 'POST /tenantstandard/jurisdiction/findAll'
const SUBSETS = 'POST /tenantstandard/jurisdiction/standard/findAll'
const SEARCH = 'POST /tenantstandard/jurisdiction/standard/item/search'
const DETAIL = 'POST /standards/jurisdiction/standard/item/findById'

const jurisdictionId = fixedId('jurisdiction', 'Starter standards')
const learningStandardId = fixedId('standard', 'Starter standards', 'Mathematics')
const grades = (...names: string[]) => names.map((name) => fixedId('education level', name))
/**
 * Joins the codes in the order they came, so one string checks both which items were found and how
 * they were sorted. An empty list gives an empty string; a reply without data throws.
 */
const codesOf = ({ data }: { data?: unknown }) => (data as StandardItem[]).map(({ code }) => code).join(' ')

test('a set leads anybody to its subsets, a page at a time', async () => {
  const ask = (await startTestServer()).visitor()
  expect((await ask(SETS, { sortField: 'name' })).data).toEqual([{ id: jurisdictionId, name: 'Starter standards' }])
  // Pages count from 0: of 4 subsets at 3 a page, page 0 takes three and page 1 holds just the
  // last by name.
  const second = await ask(SUBSETS, { jurisdictionId, pageNumber: 1, pageSize: 3, sortField: 'name' })
  expect(second).toMatchObject({ data: [{ title: 'Social studies' }], totalElements: 4, lastPage: true })
})

// Sorted downwards as text, MATH.5.9 would come before MATH.5.10, so the expected order shows that
// number parts are compared as numbers. In the last-page row, page 2 at 12 a page skips 24 items
// and leaves one.
test.each([
  ['every word, in code or wording, in any case', { searchString: ' math.5  FRACTIONS size' }, 'MATH.5.2 MATH.5.3'],
  ['no pattern', { searchString: '%' }, ''],
  [
    'numbers as numbers',
    { searchString: 'MATH.5.', pageSize: 3, sortDirection: 'desc' },
    'MATH.5.10 MATH.5.9 MATH.5.8',
  ],
  ['the last page', { filter: { jurisdictionId, learningStandardId }, pageNumber: 2, pageSize: 12 }, 'MATH.10.1'],
  ['any of the grades', { filter: { learningStandardId, educationLevelIds: grades('K', '12') } }, 'MATH.1.1 MATH.10.1'],
  ['all filters', { filter: { learningStandardId, subjectId: SUBJECTS.SCIENCE.ID } }, ''],
  ['another set', { filter: { jurisdictionId: 'other' } }, ''],
  [
    'empty filters',
    { searchString: 'magnet', sortField: '', filter: { subjectId: '', educationLevelIds: [] } },
    'SCI.3.1',
  ],
])('search: %s', async (_, body, codes) => {
  const ask = (await startTestServer()).visitor()
  expect(codesOf(await ask(SEARCH, body))).toBe(codes)
})

test('what the school stops offering is no longer found, but stays on what is tagged with it', async () => {
  const server = await startTestServer()
  const ask = server.visitor()
  const id = starterStandardId('MATH.5.4')
  // Deselects Mathematics alone, so its items drop out of the search and the count of subsets goes
  // from 4 to 3.
  server.db.run('UPDATE standard_subset SET selected = 0 WHERE id = ?', learningStandardId)
  expect(codesOf(await ask(SEARCH, { searchString: 'fraction' }))).toBe('')
  expect(await ask(SUBSETS, { jurisdictionId })).toMatchObject({ totalElements: 3 })
  // Without a WHERE this reaches the remaining subsets too, and a set with nothing selected leaves
  // the list of sets.
  server.db.run('UPDATE standard_subset SET selected = 0')
  expect((await ask(SETS)).data).toEqual([])

  expect((await ask(DETAIL, { id })).data).toMatchObject({
    code: 'MATH.5.4',
    active: true,
    sectionName: 'Fractions',
    subject: { title: 'Mathematics' },
    language: { name: 'English' },
    learningStandard: { title: 'Mathematics', creator: 'Orvanta' },
    jurisdiction: { name: 'Starter standards' },
    educationLevels: [{ name: '5' }, { name: '6' }],
  })
  // Science comes first because the ids were given in that order, and the unknown id is skipped.
  // The detail route refuses the same id with 400.
  const data = findStandardItems(server.db, [starterStandardId('SCI.3.1'), 'unknown', id])
  expect(codesOf({ data })).toBe('SCI.3.1 MATH.5.4')
  expect(await ask(DETAIL, { id: 'unknown' })).toMatchObject({ status: 400 })
})
