import { lang } from '#foundation/locale/lang.ts'
import { AnswerArea } from '../../registry/learner/AnswerArea.tsx'
import { ChoiceAnswers } from '../../registry/learner/ChoiceAnswers.tsx'
import type { LearnerProps } from '../../registry/parts.ts'
import { labelledOptions } from '../../rules/trueFalseSets.ts'

export default function LearnerBody(props: LearnerProps) {
  return (
    <AnswerArea of={props} hint={lang.activitylib.labels.chooseOneOption}>
      <ChoiceAnswers
        of={props}
        options={labelledOptions(props.questionData)}
        onPress={({ id }) => props.onAnswerChange({ optionAnswers: [{ activityOptionId: id }] })}
      />
    </AnswerArea>
  )
}
