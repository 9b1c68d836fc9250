/*
 * These tests pin down which of several marks counts as the score, when none counts, and which
 * typed texts make a valid score. The table builds a response and sometimes a group from a few
 * overrides on blank marks, so each row names just the values that decide its outcome. Two further
 * tests cover the conditions that rule a score out and the limits of typed input.
 */
import { expect, test } from 'vitest'
import { effectiveScore, isValidScore, type Marks, readScore } from './effectiveScore.ts'

const marks = (given: Partial<Marks> = {}): Marks => ({
  typedScore: null,
  scoreOverride: false,
  rubricScore: null,
  ...given,
})
/**
 * With isClosed false, the response's own status decides whether its marks count at all.
 */
const open = { maxScore: 15, rubricMaxScore: null, isClosed: false }
const override = (typedScore: number) => ({ typedScore, scoreOverride: true })

// Columns are the name, the rubric's maximum, the student's own marks, the group's marks and the
// expected score. The delivery's maximum stays 15, so a rubric maximum of 12 rules out a rubric
// score of 10.
test.each<[string, number | null, Partial<Marks>, Partial<Marks> | undefined, number | null]>([
  ['nothing given is no 0', 15, {}, undefined, null],
  [
    'the rubric counts where its maximum is that of the delivery',
    15,
    { rubricScore: 10, typedScore: 3 },
    undefined,
    10,
  ],
  ['a rubric score of 0 is a score', 15, { rubricScore: 0, typedScore: 3 }, undefined, 0],
  ['a rubric with another maximum does not count', 12, { rubricScore: 10 }, undefined, null],
  ['without a rubric the typed score counts', null, { typedScore: 7.5 }, undefined, 7.5],
  ['an override of 0 stands above the rubric', 15, { rubricScore: 10, ...override(0) }, undefined, 0],
  ["a member has the group's rubric score", 15, {}, { rubricScore: 12 }, 12],
  ["a member has the group's override", 15, {}, { rubricScore: 12, ...override(13) }, 13],
  ["a member's override stands above the group's", 15, override(14), override(13), 14],
  [
    'a score from before the work was given back does not count',
    null,
    { typedScore: 7, isEarlier: true },
    undefined,
    null,
  ],
  ["nor does a member's, beside a new one of the group", 15, { ...override(14), isEarlier: true }, override(13), 13],
])('%s', (_, rubricMaxScore, own, group, score) => {
  const response = { status: 'COMPLETED', ...marks(own) }
  expect(effectiveScore({ ...open, rubricMaxScore }, response, group && marks(group))).toBe(score)
})

test('work that was given back, and a delivery that is not scored, have no score', () => {
  const given = marks(override(5))
  expect(effectiveScore(open, { ...given, status: 'OPENED' })).toBeNull()
  expect(effectiveScore({ ...open, maxScore: null }, { ...given, status: 'COMPLETED' })).toBeNull()
})

test('a typed score lies from 0 to the maximum, with two decimals at most', () => {
  // The first five must pass. The rest fail in turn for 20.01 above 20, -1 below 0, a third
  // decimal in 1.005, and no number at all.
  const typed = ['0', '17.5', '17,35', ' 20 ', '0.07', '20.01', '-1', '1.005', 'ten']
  expect(typed.filter((text) => isValidScore(readScore(text)!, 20))).toEqual(typed.slice(0, 5))
})
