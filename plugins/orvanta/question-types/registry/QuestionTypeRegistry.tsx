import type { ComponentType } from 'react'
import { QUESTION_VIEW_MODE } from '#assessment/model/Constants.ts'
import { NumberAnswer, QUESTION_METAS, Unsupported } from '#assessment/model/QuestionTypes.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { DnDContext } from '#ui-kit/controls/dnd/DnDContext.tsx'
import { AssessmentQuestion, type AssessmentQuestionProps } from './AssessmentQuestion.tsx'
import { LearnerQuestionBody } from './learner/LearnerQuestionBody.tsx'
import { findQuestionType } from './questionTypes.ts'

export type QuestionComponent = ComponentType<AssessmentQuestionProps>

const components = new Map<string | undefined, QuestionComponent>()

/** @public */
export const QuestionTypeRegistry = {
  getAllQuestionTypes: () => [...QUESTION_METAS],
  /** A question becomes a Number question by a switch of the Math type. */
  getAvailableQuestionTypes: () => QUESTION_METAS.filter((meta) => meta !== NumberAnswer),
  createAssessmentQuestion,
  Unsupported,
}

/** The component that draws questions of a type in every mode. It loads the type's code when it is first drawn. */
export function createAssessmentQuestion(typeId?: string): QuestionComponent {
  const component = components.get(typeId) ?? createComponent(typeId)
  components.set(typeId, component)
  return component
}

function createComponent(typeId?: string): QuestionComponent {
  const { meta, loadBuilder } = findQuestionType(typeId)
  let Shell: QuestionComponent | undefined
  const load = async () => {
    const parts = await loadBuilder()
    Shell ??= DnDContext((props) => <AssessmentQuestion {...props} meta={meta} parts={parts} />)
    return Shell
  }
  // biome-ignore lint/correctness/noComponentHookFactories: made once for each type
  return function Question(props) {
    if (props.mode !== QUESTION_VIEW_MODE.STUDENT_RESPONSE) return <Bundle load={load} props={props} />
    return <LearnerQuestionBody {...props} typeId={meta.id} questionData={props.question.questionData} />
  }
}
