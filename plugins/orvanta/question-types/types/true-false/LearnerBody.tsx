import { lang } from '#foundation/locale/lang.ts'
import { AnswerArea } from '../../registry/learner/AnswerArea.tsx'
import { ChoiceAnswers } from '../../registry/learner/ChoiceAnswers.tsx'
import type { LearnerProps } from '../../registry/parts.ts'
import { labelledOptions } from '../../rules/trueFalseSets.ts'

/** Yes or true, no or false, and "Don't know", as a board that waits for answers shows them to those who can't read yet. */
const ICONS = ['p-icon-check', 'p-icon-times', 'p-icon-question']

export default function LearnerBody(props: LearnerProps) {
  return (
    <AnswerArea of={props} hint={lang.activitylib.labels.chooseOneOption}>
      <ChoiceAnswers
        of={props}
        options={labelledOptions(props.questionData)}
        icons={props.isPoll ? ICONS : undefined}
        onPress={({ id }) => props.onAnswerChange({ optionAnswers: [{ activityOptionId: id }] })}
      />
    </AnswerArea>
  )
}
