import type { Question } from '#assessment/model/Question.ts'
import { arrangeQuestion } from '../../rules/toStudentQuestion.ts'
import type { ReadOnlyFlags, ReadOnlyProps } from '../parts.ts'

/** The question in the order in which it is shown. The question sheet and the answer sheet have the same. */
export function shownQuestion({ questionData, showAnswerable }: ReadOnlyProps): Question {
  return showAnswerable ? arrangeQuestion(questionData, questionData.id) : questionData
}

/** Only the sheet that students write on must keep the key to itself. */
export function tellsKey({ showAnswerable, showAnswerKeys }: ReadOnlyFlags): boolean {
  return Boolean(showAnswerKeys || !showAnswerable)
}
