/*
 * Shows lettered options and reports the chosen ones as a new list on each press. Polls and
 * questions with one correct option take a single choice, others several.
 */
import type { QuestionOption } from '#assessment/model/Question.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AnswerArea } from '../../registry/learner/AnswerArea.tsx'
import { ChoiceAnswers } from '../../registry/learner/ChoiceAnswers.tsx'
import type { LearnerProps } from '../../registry/parts.ts'
import { chosenIds } from '../../rules/Answer.ts'

export default function LearnerBody(props: LearnerProps) {
  const { questionData, currentAnswer, isPoll, onAnswerChange } = props
  // A missing count is read as 1 and so gives a single choice, whereas a count of 0 gives several.
  const isMultiple = !isPoll && (questionData.numberOfCorrectOptions ?? 1) !== 1
  const { chooseOneOption, chooseOneOrMoreOptions } = lang.activitylib.labels
  const handlePress = ({ id }: QuestionOption) => {
    // For a single choice the earlier one is ignored, so a press replaces it, and pressing the
    // chosen option again keeps it. With several, a press toggles: from a and b, pressing a leaves
    // b.
    const before = isMultiple ? chosenIds(currentAnswer) : []
    const chosen = before.includes(id) ? before.filter((each) => each !== id) : [...before, id]
    onAnswerChange({ optionAnswers: chosen.map((activityOptionId) => ({ activityOptionId })) })
  }
  return (
    <AnswerArea of={props} hint={isMultiple ? chooseOneOrMoreOptions : chooseOneOption}>
      <ChoiceAnswers of={props} isLettered isMultiple={isMultiple} onPress={handlePress} />
    </AnswerArea>
  )
}
