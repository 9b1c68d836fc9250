/*
 * Compares a question with a freshly made one of its type, once temporary ids and empty values are
 * stripped from both.
 */
import { compareStructural } from 'mobx'
import { hasContent } from '#question-types/rules/plainText.ts'
import type { Question } from '../model/Question.ts'
import { isTempId } from '../model/tempIds.ts'
import { getDefaultActivity } from './getDefaultActivity.ts'

/** Whether the question holds no more than a new one of its type. */
export function isBlank(question: Question): boolean {
  const { activityType, level, sortSeq, assessmentId, assessmentSectionId } = question
  // These five are taken from the question itself, so its type, level or place does not count as
  // content.
  const fresh = getDefaultActivity({ activityType, level, sortSeq, assessmentId, assessmentSectionId })
  return compareStructural(contentOf(question), contentOf(fresh))
}

function contentOf(question: Question): unknown {
  const isNothing = (value: unknown) =>
    typeof value === 'string' ? isTempId(value) || !hasContent(value) : JSON.stringify(value) === '{}'
  // A dropped property disappears, but a dropped array entry becomes null, so arrays keep their
  // length.
  return JSON.parse(JSON.stringify(question, (_, value) => (isNothing(value) ? undefined : value)))
}
