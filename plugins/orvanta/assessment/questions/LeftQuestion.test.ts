/*
 * Saves every sample question twice on a test server and asks hasArrived whether the second save
 * is recognized from the copy that a closed page would have left. Near copies with other content
 * must not be recognized. The names of failing samples are collected, so that one run shows all
 * the types that are mistaken.
 */
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { trimQuestion } from '#question-types/rules/trimQuestion.ts'
import { root } from '#strings/root.ts'
import { dataOf, makeAssessment } from '#tenant-server/src/resources/assessments/testAssessments.ts'
import { startTestServer } from '#tenant-server/src/testServer.ts'
import type { Question } from '../model/Question.ts'
import { hasArrived } from './LeftQuestion.ts'
import { withoutTempIds } from './withoutTempIds.ts'

Object.assign(lang, root)

test('a question that was sent as its page was closed is known again, whatever its type, and other content is not', async () => {
  const server = await startTestServer()
  const teacher = await server.signIn('teacher')
  const { assessmentSections } = await makeAssessment(teacher, 'a')
  const assessmentSectionId = assessmentSections[0]!.id
  const save = (question: Question) =>
    dataOf<Question>(teacher, 'POST /activity/save', withoutTempIds(trimQuestion(question)))
  const mistaken: string[] = []
  for (const [name, sample] of Object.entries(SAMPLES)) {
    const { id, lastUpdatedOn } = await save({ ...sample, id: '_tmp1', assessmentSectionId } as Question)
    // Puts time between the two saves: with equal dates hasArrived answers false before it
    // compares any content.
    server.wait(1000)
    // Carries the date of the first save, as the page never heard of the second. The markup and
    // the entity test that both sides are reduced to the same plain text.
    const left = {
      ...sample,
      id,
      lastUpdatedOn,
      assessmentSectionId,
      instructions: '<p>Here &amp; now</p>',
    } as Question
    const stored = await save(left)
    const text = JSON.stringify(left)
    const otherKey = text.replace('"correct":true', '"correct":false')
    const others = [
      { ...left, instructions: 'There' },
      { ...left, score: 5 },
    ]
    // A sample without a correct option is unchanged by the replacement. It would equal what was
    // sent, so it can't serve as other content.
    if (otherKey !== text) others.push(JSON.parse(otherKey))
    if (!hasArrived(left, stored) || others.some((other) => hasArrived(other, stored))) mistaken.push(name)
  }
  expect(mistaken).toEqual([])
})
