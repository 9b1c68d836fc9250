/*
 * Runs the save handlers on a small assessment in memory and checks both their answers and what
 * they leave behind in it. Tests that need an assessment call `open` for a fresh one, since some
 * handlers change it in place, and send requests through `ask`, which finds the handler by its
 * path and unwraps `data`.
 */
import { expect, test } from 'vitest'
import type { Assessment } from '#assessment/model/Assessment.ts'
import type { AssessmentSection } from '#assessment/model/AssessmentSection.ts'
import type { Passage, Question } from '#assessment/model/Question.ts'
import { withoutTempIds } from '#assessment/questions/withoutTempIds.ts'
import { getSaveHandlerForURL } from './getSaveHandlerForURL.ts'

function open() {
  const matching = { id: '_tmp2', activities: [{ id: '_tmp3', activityOptions: [{ id: '_tmp4' }] }] }
  const activities: Question[] = [{ id: '_tmp1' }, matching]
  const assessment: Assessment = { id: 'quiz', assessmentSections: [{ id: 'A', activities }] }
  const ask = <Data>(path: string, request?: unknown) =>
    (getSaveHandlerForURL(path)(request as never, assessment, path) as { data: Data }).data
  return { assessment, activities, ask }
}

/**
 * The look-behind wants a key that is exactly `id`, so `draftId` and `assessmentSectionId` don't
 * count.
 */
const idsIn = (record: unknown) => JSON.stringify(record).match(/(?<="id":")[^"]+/g) ?? []

test('a save gives lasting ids to the question that was saved, at every depth', () => {
  const { activities, ask } = open()
  // The request has lost its temporary ids, so `draftId` alone leads to the stored question.
  const saved = ask<Question>('activity/save', { ...withoutTempIds(activities[1]!), draftId: '_tmp2' })
  expect(idsIn(saved).map((id) => id.length)).toEqual([36, 36, 36])
  expect(activities).toEqual([{ id: '_tmp1' }, saved])
  expect(ask('activity/save', { id: 'unknown' })).toBeUndefined()
})

test('the copy of a section has its questions, and shares no id with it', () => {
  const { assessment, ask } = open()
  const copy = ask<AssessmentSection>('assessmentSection/clone', { id: 'A' })
  // A section, two questions, a nested question and its option make 5 ids, so original and copy
  // have 10 if they share none.
  expect(new Set(idsIn([copy, assessment.assessmentSections])).size).toBe(10)
  expect(copy.activities[1]?.assessmentSectionId).toBe(copy.id)
})

test('a section keeps its id, and a new one gets one', () => {
  const { ask } = open()
  expect(ask('assessmentSection/saveProperties', { id: 'A', title: 'One' })).toEqual({ id: 'A', title: 'One' })
  expect(ask<AssessmentSection>('assessmentSection/saveProperties', {}).id).toHaveLength(36)
})

test('passages are kept in the assessment', () => {
  const { assessment, ask } = open()
  const { id } = ask<Passage>('passage/save', { id: 'unknown', title: 'One' })
  ask('passage/save', { id, title: 'Two' })
  expect([ask(`passage/${id}`), assessment.passages?.length]).toEqual([{ id, title: 'Two' }, 1])
  ask('passage/delete', { passageId: id })
  expect(assessment.passages).toEqual([])
})

// Plain objects inherit `constructor`, so a bare lookup would find a function instead of throwing.
test.each(['activity/cloneAndSave', 'constructor'])('%s needs the school', (path) => {
  expect(() => getSaveHandlerForURL(path)).toThrow(`no handler for ${path}`)
})
