import type { ComponentType } from 'react'
import { QUESTION_VIEW_MODE } from '#assessment/model/Constants.ts'
import { NumberAnswer, QUESTION_METAS, Unsupported } from '#assessment/model/QuestionTypes.ts'
import { Bundle, prefetch } from '#foundation/routing/Bundle.tsx'
import { DnDContext } from '#ui-kit/controls/dnd/DnDContext.tsx'
import { AssessmentQuestion, type AssessmentQuestionProps } from './AssessmentQuestion.tsx'
import { LearnerQuestionBody } from './learner/LearnerQuestionBody.tsx'
import { findQuestionType } from './questionTypes.ts'

export type QuestionComponent = ComponentType<AssessmentQuestionProps>

interface TypeView {
  load: () => Promise<QuestionComponent>
  Question: QuestionComponent
}

const views = new Map<string | undefined, TypeView>()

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
  return viewOf(typeId).Question
}

/** Questions of these types then stand there at once, so that nothing moves under the finger. */
export async function prepareQuestions(typeIds: readonly (string | undefined)[]): Promise<void> {
  await Promise.all([...new Set(typeIds)].map((typeId) => prefetch(viewOf(typeId).load)))
}

function viewOf(typeId?: string): TypeView {
  const view = views.get(typeId) ?? createView(typeId)
  views.set(typeId, view)
  return view
}

function createView(typeId?: string): TypeView {
  const { meta, loadBuilder } = findQuestionType(typeId)
  let Shell: QuestionComponent | undefined
  const load = async () => {
    const parts = await loadBuilder()
    Shell ??= DnDContext((props) => <AssessmentQuestion {...props} meta={meta} parts={parts} />)
    return Shell
  }
  // biome-ignore lint/correctness/noComponentHookFactories: made once for each type
  function Question(props: AssessmentQuestionProps) {
    if (props.mode !== QUESTION_VIEW_MODE.STUDENT_RESPONSE) return <Bundle load={load} props={props} />
    return <LearnerQuestionBody {...props} typeId={meta.id} questionData={props.question.questionData} />
  }
  return { load, Question }
}
