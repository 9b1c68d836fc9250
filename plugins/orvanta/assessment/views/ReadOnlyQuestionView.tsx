/*
 * Puts a React question view inside a legacy view, read-only and with the answer keys on.
 * Rendering draws the passage, if there is one, and a `Bundle` that loads the question registry on
 * demand and then picks the component for the question's type. The question comes from
 * `activitySchema`, which may be replaced while the view is shown.
 */
import './views.css'
import type { ReactNode } from 'react'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import type { AssessmentQuestionProps } from '#question-types/registry/AssessmentQuestion.tsx'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import { QUESTION_VIEW_MODE } from '../model/Constants.ts'
import type { Question } from '../model/Question.ts'

/**
 * The dynamic import keeps the registry out of this module's static imports.
 */
const loadQuestion = async () => {
  const { createAssessmentQuestion } = await import('#question-types/registry/QuestionTypeRegistry.tsx')
  // The type is looked up from the props at each render, not at loading, so a later question of
  // another type gets its own view.
  return (props: AssessmentQuestionProps) => {
    const QuestionView = createAssessmentQuestion(props.question.questionData.activityType?.id)
    return <QuestionView {...props} />
  }
}

/** One question with its passage and its correct answers, for the older screens. */
export class ReadOnlyQuestionView extends LegacyView {
  /** Set another, and that one shows. */
  declare activitySchema: Question

  get hidePassage(): boolean {
    // An empty id counts as no passage, even when the object is there.
    return !this.activitySchema.passage?.id
  }

  override _tplContent(): ReactNode {
    const questionData = this.activitySchema
    const mode = QUESTION_VIEW_MODE.TEACHER_READ_ONLY
    return (
      <div className="ov-read-only-question">
        {!this.hidePassage && (
          <section className="ov-read-only-question__passage">
            <h3>{questionData.passage?.title}</h3>
            <SanitizedHtml isBlock text={questionData.passage?.passageText} />
          </section>
        )}
        <Bundle
          load={loadQuestion}
          props={{ question: { questionData }, mode, showAnswerKeys: true, hideNonAnswerKeys: true }}
        />
      </div>
    )
  }
}
