/*
 * Checks how scores become rows, averages, bands and a sorted grid. Three students with two items
 * serve most tests, so the expected values can be worked out by hand from them.
 */
import { expect, test } from 'vitest'
import type { StudentReport } from '#tenant-server/contract/reports.ts'
import type { BandSet } from '#tenant-server/contract/setup.ts'
import { addCountsToPerformanceBands, findBand, preferredBandSet, wholePart } from './bands.ts'
import { sortRows, studentsOf, toScoreRows } from './scoreRows.ts'

/**
 * Neighbours share a limit. A score on it belongs to the upper band, so 80 is "top" and 29 is
 * "middle".
 */
const BANDS = [
  { id: 'top', label: 'Top', gradeMin: 80, gradeMax: 100 },
  { id: 'middle', label: 'Middle', gradeMin: 29, gradeMax: 80 },
  { id: 'low', label: 'Low', gradeMin: 0, gradeMax: 29 },
]

const entries = (scores: Record<string, number>) =>
  Object.entries(scores).map(([id, score]) => ({ id, name: id, score }))

function student(id: string, scores: Record<string, number>): StudentReport {
  return { id, firstName: id, lastName: '', averageScore: null, graded: entries(scores) }
}

/**
 * With nothing hidden the averages are A 90, B 10 and C 20. B has no score for "work".
 */
const students = [
  student('A', { quiz: 100, work: 80 }),
  student('B', { quiz: 10 }),
  student('C', { quiz: 0, work: 40 }),
]
const columns = { metadata: [], gradeLevelId: null }

test('a quotient just below a whole number shows as that number, in its band', () => {
  // In floating point this gives 28.999999999999996, which plain rounding down would show as 28.
  const score = (29 / 100) * 100
  expect([score < 29, wholePart(score), findBand(BANDS, score)?.id]).toEqual([true, 29, 'middle'])
  expect([wholePart(87.6), findBand(BANDS, 80)?.id]).toEqual([87, 'top'])
})

test('hiding a column takes it out of the averages of classes and students, and who has none left is in no band', () => {
  const section = { id: 'c', title: '5B', averageScore: null, gradedAverages: entries({ quiz: 37, work: 60 }) }
  const rows = toScoreRows({ ...columns, sections: [{ ...section, studentReports: students }] }, new Set(['quiz']))
  // The class comes first, then A, B and C. Without the quiz B has no entries left, hence null and
  // not 0.
  expect([...rows, ...studentsOf(rows)].map(({ averageScore }) => averageScore)).toEqual([60, 80, null, 40])
  // The shares are of the two students who still have an average: A with 80 is "top", C with 40 is
  // "middle".
  expect(addCountsToPerformanceBands(studentsOf(rows), BANDS).map(({ percentage }) => percentage)).toEqual([50, 50, 0])
})

// B stays last by "work" in both directions, as an empty score isn't turned round with the others.
test.each([
  ['work', false, 'CAB'],
  ['work', true, 'ACB'],
  ['average', false, 'BCA'],
  ['name', true, 'CBA'],
])('sorted by %s, downwards: %s', (field, isDescending, order) => {
  const rows = sortRows(toScoreRows({ ...columns, students }, new Set()), { field, isDescending })
  expect(rows.map(({ name }) => name).join('')).toBe(order)
})

test('the bands of the class’s grade come before the first', () => {
  // The first set has no grades, the second has "five". An unknown grade and no grade both fall
  // back to the first set.
  const sets = [[], [{ id: 'five', name: '5' }]].map((gradeLevels) => ({ gradeLevels }) as BandSet)
  expect(['five', 'six', null].map((grade) => sets.indexOf(preferredBandSet(sets, grade)!))).toEqual([1, 0, 0])
})
