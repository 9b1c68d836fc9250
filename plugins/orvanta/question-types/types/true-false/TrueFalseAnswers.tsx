/*
 * Lets a teacher pick a set of answers, such as true and false, and press the one that is right.
 * No state is kept here: the set is recognised from the options of the question, and each action
 * sends a changed question to `onChange`. Another set replaces the options with new ones made from
 * its type alone. Marking and feedback go by index, so the labelled options must stay in the order
 * of the stored ones. "Don't know" can get feedback but can't be marked as right, and a protected
 * question keeps both its set and its key.
 */
import clsx from 'clsx'
import { lang } from '#foundation/locale/lang.ts'
import { FaultNote, FeedbackField } from '../../registry/builder/fields.tsx'
import { OVABQuestionHeaderAnswerOpType } from '../../registry/builder/headerItems.tsx'
import type { BuilderProps } from '../../registry/parts.ts'
import { changeOption, markOnly, optionsOf, withOptions } from '../../rules/options.ts'
import {
  DONT_KNOW,
  getAnswerOptions,
  getTrueFalseType,
  labelledOptions,
  TRUE_FALSE_OPTION_TYPES,
  TRUE_FALSE_TYPES,
} from '../../rules/trueFalseSets.ts'

/** The choice of a set, and a button for each of its options. */
export function TrueFalseAnswers({ questionData, faults, showFeedback, onChange }: BuilderProps) {
  // `TRUE_FALSE_OPTION_TYPES` holds, for each set, the key of its name in these texts.
  const texts = lang.assessmentQuestionTrueFalse
  return (
    <>
      <OVABQuestionHeaderAnswerOpType
        data={TRUE_FALSE_TYPES.map((id) => ({ id, name: texts[TRUE_FALSE_OPTION_TYPES[id].name] }))}
        value={getTrueFalseType(optionsOf(questionData))}
        disabled={questionData.isProtected}
        onChange={(type) => onChange(withOptions(questionData, getAnswerOptions(type)))}
      />
      <ol className="ovab-true-false">
        {labelledOptions(questionData).map(({ optionText, correct = false, feedback }, index) => (
          <li key={optionText} className="ovab-field">
            <button
              type="button"
              className={clsx('button true-false-button', correct ? 'button-primary correct' : 'button-secondary')}
              aria-pressed={correct}
              disabled={questionData.isProtected || index === DONT_KNOW}
              onClick={() => onChange(markOnly(questionData, index))}
            >
              {correct && <span className="p-icon-check" aria-hidden="true" />}
              {optionText}
            </button>
            {showFeedback && (
              <FeedbackField
                name={optionText}
                value={feedback}
                placeholder={texts.enterFeedback}
                onChange={(text) => onChange(changeOption(questionData, index, { feedback: text }))}
              />
            )}
          </li>
        ))}
      </ol>
      <FaultNote faults={faults} codes={['noKey']} />
    </>
  )
}
