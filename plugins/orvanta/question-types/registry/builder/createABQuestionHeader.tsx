/*
 * Builds header components. A caller passes an optional component for a type's own settings and
 * may leave out the points, and gets back a component with the type dropdown on one side and those
 * parts on the other. Every change of points goes up through `onChange` as a whole question, while
 * a change of type goes its own way through `onActivityTypeChange`.
 */
import './builder.css'
import type { ComponentType } from 'react'
import { MathFormula, NumberAnswer } from '#assessment/model/QuestionTypes.ts'
import { QuestionTypeDropdown } from '#assessment/views/QuestionTypeDropdown.tsx'
import { SCORING_OPTIONS } from '#foundation/constants/QUESTION_CODES.ts'
import { isScored, maxPoints } from '../../rules/maxPoints.ts'
import type { HeaderProps } from '../parts.ts'
import { OVABQuestionHeaderItem, OVABQuestionHeaderScore } from './headerItems.tsx'

/** The header of the open question: its type, the type's own settings, and its points. */
export function createABQuestionHeader(Extra?: ComponentType<HeaderProps>, { showScore = true } = {}) {
  // Call the factory once, outside any render, as `usualParts.tsx` does. Each call makes a new
  // component type, and React would remount the header for it.
  return function BuilderHeader(props: HeaderProps) {
    const { questionData, questionType, onActivityTypeChange, onChange } = props
    // A number answer is shown as a math formula, so picking the formula again equals what is
    // shown and changes nothing.
    const shownType = questionType === NumberAnswer.id ? MathFormula.id : questionType
    const handleScore = (score: number) => {
      // It may come from a bank that doesn't score it.
      const scoringOptionCode = isScored(questionData) ? questionData.scoringOptionCode : SCORING_OPTIONS.SCORED
      onChange({ ...questionData, score, scoringOptionCode })
    }
    return (
      <div className="ovab-question-header">
        <OVABQuestionHeaderItem className="question-type">
          <QuestionTypeDropdown
            value={shownType}
            disabled={questionData.isProtected}
            onChange={({ id }) => id !== shownType && onActivityTypeChange({ id })}
          />
        </OVABQuestionHeaderItem>

        <div className="ovab-question-header__right">
          {Extra && <Extra {...props} />}
          {showScore && (
            <OVABQuestionHeaderScore
              score={maxPoints(questionData)}
              disabled={questionData.isProtected}
              onScoreChange={handleScore}
            />
          )}
        </div>
      </div>
    )
  }
}
