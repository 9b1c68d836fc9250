/*
 * Edits and prints the answers that are accepted where the learner types. In the builder, the
 * options go through `OptionList`, and the feedback for a wrong answer goes back through
 * `onChange` as a changed copy of the whole question. The read-only body starts from the same
 * options but narrows them to those that are correct and filled in. It prints them as the key, or
 * leaves a space to write in.
 */
import { lang } from '#foundation/locale/lang.ts'
import type { OptionLook } from '../../registry/builder/AnswerOption.tsx'
import { FeedbackField } from '../../registry/builder/fields.tsx'
import { OptionList } from '../../registry/builder/OptionList.tsx'
import type { BuilderProps, ReadOnlyProps } from '../../registry/parts.ts'
import { AnswerSpace, ReadOnlyOptions } from '../../registry/read-only/ReadOnlyOptions.tsx'
import { keyText } from '../../rules/keyText.ts'
import { isScoredPerOption } from '../../rules/maxPoints.ts'
import { isBlankOption, optionsOf } from '../../rules/options.ts'

/**
 * A new answer has to start as correct, since `ReadOnlyBody` leaves out options that aren't.
 */
const NEW_ANSWER = { correct: true, correctOptionScore: 1 }

/** The open question of a type whose answer is typed: what is accepted, each with its points. */
export function AcceptedAnswers({ of, field }: { of: BuilderProps; field: OptionLook['field'] }) {
  const { questionData, showFeedback, onChange } = of
  const texts = lang.assessmentQuestionShortAnswer
  return (
    <>
      <fieldset className="ovab-field">
        <legend className="ovab-legend">{texts.correctAnswerOption}</legend>
        <OptionList
          of={of}
          field={field}
          least={1}
          isMovable={optionsOf(questionData).length > 1}
          showScore={isScoredPerOption(questionData)}
          newOption={NEW_ANSWER}
          namePattern={lang.assessmentAnswerOption.answer}
          placeholder={texts.studentResponsePlaceholder}
          addText={lang.assessmentQuestionMath.addOptionBtn}
          noKeyText={lang.assessmentQuestion.faults.noAnswer}
        />
      </fieldset>
      {showFeedback && (
        <FeedbackField
          value={questionData.incorrectFeedback}
          placeholder={texts.feedbackLabel}
          onChange={(incorrectFeedback) => onChange({ ...questionData, incorrectFeedback })}
        />
      )}
    </>
  )
}

export function ReadOnlyBody({ questionData, showAnswerKeys, showAnswerable, showAnswerPlaceholder }: ReadOnlyProps) {
  // The options are copied with the text to print, so the question itself keeps what the teacher
  // typed.
  const accepted = optionsOf(questionData)
    .filter((option) => option.correct && !isBlankOption(option))
    .map((option) => ({ ...option, optionText: keyText(option, questionData.activityType?.id) }))
  // With nothing accepted yet, the key falls back to the answer space instead of an empty list.
  if (showAnswerKeys && accepted.length > 0)
    return <ReadOnlyOptions options={accepted} showAnswerKeys isInline labelOf={() => null} />
  return (
    <AnswerSpace>
      {showAnswerable && !showAnswerPlaceholder
        ? lang.assessmentQuestionMath.printAnswerPlaceholder
        : lang.assessmentQuestionShortAnswer.studentResponsePlaceholder}
    </AnswerSpace>
  )
}
