import '../questions.css'
import './learner.css'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { DnDContext } from '#ui-kit/controls/dnd/DnDContext.tsx'
import { type Answer, type CurrentAnswer, readAnswer } from '../../rules/Answer.ts'
import { isSendable } from '../../rules/isSendable.ts'
import type { StudentQuestion } from '../../rules/StudentQuestion.ts'
import type { AnswerState, LearnerProps } from '../parts.ts'
import { findQuestionType } from '../questionTypes.ts'
import { studentCopyOf } from './studentCopyOf.ts'

export interface AnsweringProps extends AnswerState {
  currentAnswer?: CurrentAnswer
  /** Told of every change at once, and whether the answer can be sent as it is. */
  onAnswerChange?: (isValid: boolean, response: { data: Answer }) => unknown
}

interface LearnerQuestionBodyProps extends AnsweringProps {
  typeId?: string
  questionData: StudentQuestion
}

/** The question with the place to answer it, drawn by its type. The holder keeps the answer. */
export const LearnerQuestionBody = DnDContext(function LearnerQuestionBody({
  typeId,
  questionData,
  currentAnswer,
  onAnswerChange,
  ...state
}: LearnerQuestionBodyProps) {
  const { meta, loadLearner } = findQuestionType(typeId)
  const copy = studentCopyOf(questionData)
  const props: LearnerProps = {
    ...state,
    questionData: copy,
    currentAnswer: readAnswer(currentAnswer),
    onAnswerChange: (data) => onAnswerChange?.(isSendable(copy, data), { data }),
  }
  return (
    <div className={`ov-learner-question-container ${meta.className}`}>
      <Bundle key={meta.id} load={loadLearner} props={props} />
    </div>
  )
})
