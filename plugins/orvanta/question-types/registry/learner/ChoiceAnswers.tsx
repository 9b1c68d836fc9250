import clsx from 'clsx'
import { useId } from 'react'
import type { QuestionOption } from '#assessment/model/Question.ts'
import { translateOptionOrder } from '#foundation/locale/translateOptionOrder.ts'
import { chosenIds } from '../../rules/Answer.ts'
import { isBlankOption, optionsOf } from '../../rules/options.ts'
import { plainText } from '../../rules/plainText.ts'
import type { LearnerProps } from '../parts.ts'
import { OptionText } from '../QuestionText.tsx'
import { VerdictMark } from './VerdictMark.tsx'

interface ChoiceAnswersProps {
  of: LearnerProps
  options?: QuestionOption[]
  isMultiple?: boolean
  /** Else only an option without a text shows its letter. */
  isLettered?: boolean
  /** Of each option, in the place of its letter. */
  icons?: readonly string[]
  onPress: (option: QuestionOption, index: number) => void
}

/** Options that are chosen by a press. */
export function ChoiceAnswers({
  of,
  options = optionsOf(of.questionData),
  isMultiple,
  isLettered,
  icons = [],
  onPress,
}: ChoiceAnswersProps) {
  const { currentAnswer, allowAnswer, isPoll, showFeedback, isCorrect, isIncorrect } = of
  const group = useId()
  const chosen = chosenIds(currentAnswer)
  // Each option of a wrong set may well be right.
  const isWrong = isIncorrect && !isMultiple
  const verdict = showFeedback && (isWrong ? 'incorrect' : isCorrect && 'correct')
  return (
    <ol className={clsx('ov-choice-answers', options.some(({ metadata }) => metadata?.resourceUrl) && 'mod-pictures')}>
      {options.map((option, index) => {
        const isChosen = chosen.includes(option.id)
        const letter = translateOptionOrder(index)
        const isBare = isPoll && (isBlankOption(option) || plainText(option.optionText) === letter)
        return (
          <li key={option.id}>
            <label
              className={clsx('ov-answer', isChosen && 'mod-selected', isChosen && verdict && `${verdict}-border`)}
            >
              {/* A click, unlike a change, also tells of a press on the option that is chosen already. */}
              <input
                className="ov-covering-input"
                type={isMultiple ? 'checkbox' : 'radio'}
                name={group}
                checked={isChosen}
                disabled={!allowAnswer}
                readOnly
                onClick={() => onPress(option, index)}
              />
              <b
                aria-hidden={icons[index] ? true : undefined}
                className={clsx(isMultiple && 'mod-square', icons[index] ?? (!isLettered && !isBare && 'mod-dot'))}
              >
                {(isLettered || isBare) && letter}
              </b>
              {!isBare && <OptionText option={option} />}
              {isChosen && verdict && <VerdictMark status={verdict.toUpperCase()} />}
            </label>
          </li>
        )
      })}
    </ol>
  )
}
