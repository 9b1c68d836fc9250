/*
 * Edits and prints a question about putting things in order. The order in which the options are
 * stored is the right one, so the builder has no other key to set and moving an option changes the
 * answer. On paper the options come in the order that `shownQuestion` gives, and the key is worked
 * out by comparing the two.
 */
import { labelled } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import { FeedbackField } from '../../registry/builder/fields.tsx'
import { OptionList } from '../../registry/builder/OptionList.tsx'
import type { BuilderProps, ReadOnlyProps } from '../../registry/parts.ts'
import { shownQuestion } from '../../registry/read-only/onPaper.ts'
import { AnswerSpace, ReadOnlyOptions } from '../../registry/read-only/ReadOnlyOptions.tsx'
import { optionsOf } from '../../rules/options.ts'
import { getMatchingContainerName } from '../../rules/sortLetters.ts'

export * from '../../registry/builder/usualParts.tsx'

/**
 * At least three options are asked for, and the feedback is changed on a copy of the whole
 * question.
 */
export function BuilderBody(props: BuilderProps) {
  const { questionData, showFeedback, onChange } = props
  const texts = lang.assessmentQuestionSort
  return (
    <>
      <p className="ov-muted ov-small">{texts.pleaseArrange}</p>
      <OptionList of={props} least={3} isMovable greysGivenTexts addText={texts.addOption} />
      {showFeedback && (
        <FeedbackField
          value={questionData.incorrectFeedback}
          placeholder={texts.enterFeedback}
          onChange={(incorrectFeedback) => onChange({ ...questionData, incorrectFeedback })}
        />
      )}
    </>
  )
}

export function ReadOnlyBody(props: ReadOnlyProps) {
  const { questionData, showAnswerable, showAnswerKeys } = props
  const texts = lang.assessmentQuestionSort
  const shown = optionsOf(shownQuestion(props))
  // The list and the key both take their letters from here, so they can't differ.
  const letterOf = (index: number) => getMatchingContainerName(index).toLowerCase()
  // Goes through the right order and notes where each option is printed. If X, Y, Z is right and
  // Z, X, Y is printed, the places are 1, 2, 0, and the key lists their letters in that order.
  const key = optionsOf(questionData).map(({ id }) => letterOf(shown.findIndex((option) => option.id === id)))
  return (
    <>
      {!showAnswerable && <p className="ov-muted ov-small">{texts.instructions}</p>}
      <ReadOnlyOptions options={shown} labelOf={(index) => `${letterOf(index)}.`} />
      {showAnswerable && <AnswerSpace>{labelled(texts.answer, showAnswerKeys && <b>{key.join(', ')}</b>)}</AnswerSpace>}
    </>
  )
}
