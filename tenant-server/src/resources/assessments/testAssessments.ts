/*
 * Builds assessments and questions for tests through the server's own routes, so that a test
 * starts from data that has passed the same handling as a teacher's work. The helpers that send
 * requests lean on dataOf, which turns an answer other than 200 into an error. makeAssessment
 * saves the properties, then a section, then its questions, since each step needs the id from the
 * one before, and loads the result at the end.
 */
import type { Assessment } from '#assessment/model/Assessment.ts'
import type { Question } from '#assessment/model/Question.ts'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import type { RoutePath } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import type { Ask } from '../../testServer.ts'

/** The data of an answer; a refusal fails the test. */
export async function dataOf<Data = { id: string }>(ask: Ask, request: RoutePath, body?: unknown): Promise<Data> {
  const { status, data, ...refusal } = await ask(request, body)
  if (status !== 200) throw new Error(`${request} answered ${status}: ${JSON.stringify(refusal)}`)
  return data as Data
}

export const loadAssessment = (ask: Ask, id: string) => dataOf<Assessment>(ask, 'POST /assessment/fullyLoaded', { id })

export const demoAssessmentId = (db: Store) =>
  db.value<string>("SELECT object_id FROM drive_entry WHERE name = 'Nature and numbers'")!

/**
 * What `more` holds is spread last and wins: an id in it changes that question instead of adding
 * one, and another activityType replaces multiple choice.
 */
export function saveQuestion(ask: Ask, assessmentSectionId: string, instructions: string, more: object = {}) {
  const activityOptions = [{ id: null, optionText: 'Yes', correct: true }, { optionText: 'No' }]
  const question = { activityType: QUESTION_TYPES.MULTIPLE_CHOICE, activityOptions, instructions, ...more }
  return dataOf<Question>(ask, 'POST /activity/save', { assessmentSectionId, ...question })
}

/** A new assessment; each text is a section with a question for each of its letters. */
export async function makeAssessment(ask: Ask, ...sections: string[]): Promise<Assessment> {
  const { id } = await dataOf(ask, 'POST /assessment/saveProperties', { title: 'Quiz' })
  for (const letters of sections) {
    const section = await dataOf(ask, 'POST /assessmentSection/saveProperties', { assessmentId: id, title: letters })
    // One after the other, so that the questions are saved in the order of the letters: 'ab' and
    // 'c' make a section of two and a section of one.
    for (const letter of letters) await saveQuestion(ask, section.id, letter)
  }
  return loadAssessment(ask, id)
}

/** The questions' texts, section by section. */
export function outlineOf({ assessmentSections }: Assessment): string[] {
  return assessmentSections.map(({ activities }) => activities.map(({ instructions }) => instructions).join(''))
}

export const questionsOf = ({ assessmentSections }: Assessment) =>
  assessmentSections.flatMap(({ activities }) => activities)
