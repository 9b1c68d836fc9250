/*
 * Lets a learner put options in order by swapping two at a time. The order shown is worked out on
 * each render from the answer and the question, with no state of its own. A swap reports the new
 * order as the answer, which then leads to the next render.
 */
import { lang } from '#foundation/locale/lang.ts'
import { AnswerArea } from '../../registry/learner/AnswerArea.tsx'
import { Tile } from '../../registry/learner/Tile.tsx'
import type { LearnerProps } from '../../registry/parts.ts'
import { OptionText } from '../../registry/QuestionText.tsx'
import { usePlacing } from '../../registry/usePlacing.ts'
import { chosenIds } from '../../rules/Answer.ts'
import { optionsOf, swap } from '../../rules/options.ts'
import { getMatchingContainerName } from '../../rules/sortLetters.ts'

/** An option that is put on another changes places with it. */
export default function LearnerBody(props: LearnerProps) {
  const { questionData, currentAnswer, allowAnswer = false, onAnswerChange } = props
  const given = optionsOf(questionData)
  // Chosen ids that match no option of the question are skipped.
  const placed = chosenIds(currentAnswer).flatMap((id) => given.find((option) => option.id === id) ?? [])
  // A set keeps the first place of each option, so those already placed lead and the rest follow
  // as given. With A, B and C given and only C placed, the order is C, A, B.
  const options = [...new Set([...placed, ...given])]
  const placing = usePlacing((from, to) => {
    // All options are reported with the name of their place, not just the two that moved, so one
    // swap already gives a complete answer.
    const optionAnswers = swap(options, from, to).map(({ id }, index) => ({
      activityOptionId: id,
      matchingContainerName: getMatchingContainerName(index),
    }))
    onAnswerChange({ activityId: questionData.id, optionAnswers })
  })
  return (
    <AnswerArea of={props} hint={lang.activitylib.labels.sortIntoCorrectOrder}>
      <ol className="ov-choice-answers sort-list">
        {options.map((option, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the places stay, and the focus with them
          <li key={index}>
            <Tile
              {...placing.dragging(index)}
              canDrag={allowAnswer}
              hasGrip={allowAnswer}
              button={{ className: 'ov-answer', disabled: !allowAnswer, ...placing.pressing(index) }}
            >
              <b>{index + 1}</b>
              <OptionText option={option} />
            </Tile>
          </li>
        ))}
      </ol>
      {allowAnswer && <p className="ov-muted ov-small">{lang.assessmentAnswerOption.moveHint}</p>}
    </AnswerArea>
  )
}
