import { useState } from 'react'
import { MathFormula, NumberAnswer } from '#assessment/model/QuestionTypes.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ConfirmationModal } from '#ui-kit/modals/ConfirmationModal.tsx'
import { createABQuestionHeader } from '../../registry/builder/createABQuestionHeader.tsx'
import { Switch } from '../../registry/builder/headerItems.tsx'
import type { BuilderProps, HeaderProps } from '../../registry/parts.ts'
import { AcceptedAnswers } from '../short-answer/AcceptedAnswers.tsx'

export { GenericQuestionFooter as BuilderFooter } from '../../registry/builder/GenericQuestionFooter.tsx'
export { ReadOnlyBody } from '../short-answer/AcceptedAnswers.tsx'

export const BuilderHeader = createABQuestionHeader(MathHeader, { showScore: false })

export function BuilderBody(props: BuilderProps) {
  return (
    <AcceptedAnswers of={props} field={props.questionData.activityType?.id === NumberAnswer.id ? 'number' : 'math'} />
  )
}

function MathHeader({ questionData, onActivityTypeChange }: HeaderProps) {
  const [isAsking, setAsking] = useState(false)
  const texts = lang.assessmentQuestionMath
  return (
    <>
      <Switch
        label={texts.numberTolerance}
        checked={questionData.activityType?.id === NumberAnswer.id}
        disabled={questionData.isProtected}
        onChange={(isOn) => (isOn ? setAsking(true) : onActivityTypeChange({ id: MathFormula.id }))}
      />
      <ConfirmationModal
        isActive={isAsking}
        titleText={texts.enableToleranceTitle}
        bodyText={texts.enableToleranceText}
        onModalConfirm={() => onActivityTypeChange({ id: NumberAnswer.id })}
        onModalExit={() => setAsking(false)}
      />
    </>
  )
}
