import type { Locator, Page } from 'playwright-core'
import type { Question } from '#assessment/model/Question.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { findUser } from '#tenant-server/src/auth/users.ts'
import { readQuestion } from '#tenant-server/src/resources/assessments/readQuestion.ts'
import { createAssessment } from '#tenant-server/src/resources/assessments/saveAssessment.ts'
import { storeContent } from '#tenant-server/src/resources/assessments/storeContent.ts'
import type { StorySchool } from './StorySchool.ts'

/** An assessment of the demo teacher's with these questions, and the route on which she gives it to her class. */
export function storeQuiz({ db, now }: StorySchool, title: string, questions: Question[], settings: object = {}) {
  const idOf = (sql: string) => db.one<{ id: string }>(sql)!.id
  const user = findUser(db, idOf("SELECT id FROM account WHERE login = 'teacher'"))!
  const teacher = { db, now: now(), user, newId: generateHouseId }
  const open = createAssessment(teacher, { title, ...settings })
  const read = questions.map((question) => readQuestion(question, question.id, generateHouseId))
  storeContent(teacher, open, { sections: [{ settings: { title: 'Warm-up' }, questions: read }] })
  const { assessmentId } = open
  const classId = idOf("SELECT id FROM class WHERE code = 'MATH5'")
  return { teacher, classId, assessmentId, route: `assessment-presenter/${assessmentId}/section/${classId}` }
}

export const press = (page: Page | Locator, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).click()
/** The box itself is hidden behind its picture. */
export const flip = (page: Page, name: string) =>
  page
    .locator('.ov-toggle-switch')
    .filter({ has: page.getByRole('switch', { name }) })
    .click()
export const choose = (page: Page, name: string) => page.getByRole('radio', { name }).click()
export const essayField = (page: Page) => page.locator('.ov-typed-answer').getByRole('textbox')

/** A cell of the results grid, by the beginning of its name: "Amara Novak, Question 1: Correct". */
export const cellOf = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) })
