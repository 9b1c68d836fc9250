/*
 * Compares the numbers of sections, questions and answer options in a parsed document with fixed
 * limits. Options of choice lists are counted apart, against a limit of their own. Missing or
 * malformed members count as empty lists.
 */
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { activityTypeOf, type Question } from './AssessmentDocument.ts'
import { MOST_IN_ASSESSMENT } from './MOST_IN_ASSESSMENT.ts'

/** Whether an assessment's file holds more than anybody has memory for. Nothing in it is checked yet. */
export function holdsTooMuch(document: unknown): boolean {
  const sections = listIn(document, 'assessmentSections')
  const questions = sections.flatMap((section) => listIn(section, 'activities'))
  const lists = questions.filter(isMatchList)
  const others = questions.filter((question) => !isMatchList(question))
  // Exactly reaching a limit is still accepted.
  return (
    sections.length > MOST_IN_ASSESSMENT.sections ||
    withParts(questions).length > MOST_IN_ASSESSMENT.questions ||
    countOptions(others) > MOST_IN_ASSESSMENT.options ||
    countOptions(lists) > MOST_IN_ASSESSMENT.optionsOfLists
  )
}

const isMatchList = (question: unknown) =>
  activityTypeOf(Object(question) as Question)?.id === QUESTION_TYPES.CHOICE_LISTS.id

const countOptions = (questions: unknown[]): number =>
  withParts(questions).reduce<number>((sum, one) => sum + listIn(one, 'activityOptions').length, 0)

/**
 * Adds the nested questions level by level until a level has none: two questions, one of them with
 * three parts, count as five.
 */
function withParts(questions: unknown[]): unknown[] {
  const parts = questions.flatMap((one) => listIn(one, 'activities'))
  return parts.length > 0 ? [...questions, ...withParts(parts)] : questions
}

/**
 * `Object()` turns null and undefined into an empty object, so reading a member can't throw.
 */
function listIn(holder: unknown, name: string): unknown[] {
  const list = Object(holder)[name]
  return Array.isArray(list) ? list : []
}
