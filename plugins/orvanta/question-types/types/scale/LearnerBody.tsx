/*
 * Shows the steps of a scale and reports the one that was pressed.
 */
import type { QuestionOption } from '#assessment/model/Question.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AnswerArea } from '../../registry/learner/AnswerArea.tsx'
import { ChoiceAnswers } from '../../registry/learner/ChoiceAnswers.tsx'
import type { LearnerProps } from '../../registry/parts.ts'

export default function LearnerBody(props: LearnerProps) {
  // A press replaces the whole answer, so one step at most is chosen. The step's place, counted
  // from 0, goes along with its id.
  const handlePress = ({ id }: QuestionOption, index: number) =>
    props.onAnswerChange({ optionAnswers: [{ activityOptionId: id, matchingContainerName: index }] })
  return (
    <AnswerArea of={props} hint={lang.activitylib.labels.likertInstruction}>
      <ChoiceAnswers of={props} onPress={handlePress} />
    </AnswerArea>
  )
}
