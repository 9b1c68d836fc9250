/*
 * Loads an assessment through the shell service or through the web controllers, then returns a
 * copy in which each question carries its passage. The ids are gathered first, because on the web
 * the passages take requests of their own. The loaded record itself isn't changed.
 */
import type { Assessment } from '#assessment/model/Assessment.ts'
import type { Passage, Question } from '#assessment/model/Question.ts'
import { AssessmentController } from '#assessment/services/AssessmentController.ts'
import { PassageController } from '#assessment/services/PassageController.ts'
import { shellService } from '#assessment/services/sendRequest.ts'

/** The whole assessment, each question with the text of its passage. A shared passage is asked for once. */
export async function loadForPrint(assessmentId: string, isLocalApp: boolean): Promise<Assessment> {
  const assessment = isLocalApp
    ? ((await shellService().getFullyLoadedAssessment(assessmentId)) as Assessment)
    : (await AssessmentController.fullyLoadedAssessment(assessmentId)).data
  const questions = assessment.assessmentSections.flatMap(({ activities }) => activities)
  // A question without a passage gives an empty array, which `flatMap` drops, so no request goes
  // out for `undefined`.
  const ids = new Set(questions.flatMap((question) => passageIdOf(question) ?? []))
  const passages: Passage[] = isLocalApp
    ? (assessment.passages ?? [])
    : await Promise.all([...ids].map(async (id) => (await PassageController.getPassage(id)).data))
  // Where the list lacks the passage, the question keeps the one it brought.
  const withPassage = (question: Question) => ({
    ...question,
    passage: passages.find(({ id }) => id === passageIdOf(question)) ?? question.passage,
  })
  const assessmentSections = assessment.assessmentSections.map((section) => ({
    ...section,
    activities: section.activities.map(withPassage),
  }))
  return { ...assessment, assessmentSections }
}

const passageIdOf = ({ passageId, passage }: Question) => passageId || passage?.id || undefined
