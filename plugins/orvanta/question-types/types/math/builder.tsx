/*
 * Edits math questions and number questions with one set of parts, as the two differ in their
 * activity type. The switch in the header changes that type, and the body reads it to choose the
 * field for the accepted answers.
 */
import { MathFormula, NumberAnswer } from '#assessment/model/QuestionTypes.ts'
import { lang } from '#foundation/locale/lang.ts'
import { isSure } from '#ui-kit/modals/isSure.ts'
import { createABQuestionHeader } from '../../registry/builder/createABQuestionHeader.tsx'
import { Switch } from '../../registry/builder/headerItems.tsx'
import type { BuilderProps, HeaderProps } from '../../registry/parts.ts'
import { AcceptedAnswers } from '../short-answer/AcceptedAnswers.tsx'

export * from '../../registry/builder/usualParts.tsx'
export { ReadOnlyBody } from '../short-answer/AcceptedAnswers.tsx'

export const BuilderHeader = createABQuestionHeader(MathHeader, { showScore: false })

export function BuilderBody(props: BuilderProps) {
  // Any type other than NumberAnswer, also a missing one, gets the math field.
  return (
    <AcceptedAnswers of={props} field={props.questionData.activityType?.id === NumberAnswer.id ? 'number' : 'math'} />
  )
}

function MathHeader({ questionData, onActivityTypeChange }: HeaderProps) {
  const { numberTolerance, enableToleranceTitle: title, enableToleranceText: body } = lang.assessmentQuestionMath
  const { yesLabel: act, noLabel: stay } = lang.elementModal
  // Only turning the switch on asks for consent; turning it off changes the type at once. On a
  // refusal nothing is called, and since `checked` is read from the question, the switch stays
  // off.
  const handleChange = async (isOn: boolean) => {
    if (!isOn || (await isSure({ title, body, act, stay })))
      onActivityTypeChange({ id: isOn ? NumberAnswer.id : MathFormula.id })
  }
  return (
    <Switch
      label={numberTolerance}
      checked={questionData.activityType?.id === NumberAnswer.id}
      disabled={questionData.isProtected}
      onChange={handleChange}
    />
  )
}
