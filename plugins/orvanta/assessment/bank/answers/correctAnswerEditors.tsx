/*
 * Edits the answers that a short-text, number or formula question accepts. All three types go
 * through `CorrectAnswers`, which turns the question's options into rows of an `OptionList`; what
 * a type needs differently it supplies through `adapt`. Every edit leaves through `onEdit`, and
 * the fields show the question that comes back as `item`.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { isScored } from '#question-types/rules/maxPoints.ts'
import { addOption, optionsOf } from '#question-types/rules/options.ts'
import { textContent } from '#question-types/rules/plainText.ts'
import { NumberField } from '#ui-kit/elements/inputs/NumberField.tsx'
import type { Question } from '../../model/Question.ts'
import { answerTexts } from '../texts.ts'
import type { AnswerEditorProps } from './AnswerEditorProps.ts'
import { OptionList, type OptionRow, ownOption } from './OptionList.tsx'

/** Its rows are plain fields that keep to the question's `maxLength`. */
export function ShortTextAnswerEditor(props: AnswerEditorProps) {
  return <CorrectAnswers {...props} />
}

export function MathFormulaAnswerEditor(props: AnswerEditorProps) {
  // Only the kind of field differs: with `ckeType` set, the row gets the formula editor in place
  // of a plain input.
  return <CorrectAnswers {...props} adapt={() => ({ ckeType: 'mathFormulaEditor' })} />
}

export function NumberAnswerEditor(props: AnswerEditorProps) {
  const { item } = props
  // The number of answers is unbounded here, and each row brings its own pair of fields as
  // children. For an unscored question `onOptionDelete` is set to undefined on purpose: it is
  // spread last and so takes away the handler that `ownOption` had given.
  return (
    <CorrectAnswers
      {...props}
      maxOptions={Number.POSITIVE_INFINITY}
      adapt={(row, index) => ({
        children: <NumberAnswerRow {...row} item={item} number={index + 1} />,
        onOptionDelete: isScored(item) ? row.onOptionDelete : undefined,
      })}
    />
  )
}

interface CorrectAnswersProps extends AnswerEditorProps {
  maxOptions?: number
  /** What the type's rows have of their own. */
  adapt?: (row: OptionRow, index: number) => Partial<OptionRow>
}

/** The answers that are accepted, each with its points. */
function CorrectAnswers({ item, maxOptions, adapt, onEdit }: CorrectAnswersProps) {
  const options = optionsOf(item)
  // An added answer is accepted from the start and earns 1 point, with 0 for a miss.
  const fresh = { correct: true, correctOptionScore: 1, inCorrectOptionScore: 0 }
  return (
    <OptionList
      item={item}
      title={<h3>{answerTexts().correctAnswersLbl}</h3>}
      rows={options.map((option, index) => {
        const name = stringFormat(lang.assessmentAnswerOption.answer, index + 1)
        // The last answer can't be deleted, so the list never becomes empty through this editor.
        const row = { ...ownOption(onEdit, option, index), name, canDelete: options.length > 1 }
        // What `adapt` returns wins over the common row, key by key, even where its value is
        // undefined.
        return { ...row, ...adapt?.(row, index) }
      })}
      maxOptions={maxOptions}
      addText={answerTexts().addCorrectAnswer}
      onAddOption={() => onEdit((question) => addOption(question, fresh))}
    />
  )
}

/**
 * A number and how far a reply may stray from it. The number is kept as option text, so
 * `textContent` strips any markup before the field gets it. The tolerance loses its sign: "-0.5"
 * is stored as 0.5. A typed "0" is a non-empty string and stays 0, while a cleared field stores
 * undefined and shows as blank again.
 */
function NumberAnswerRow({
  item,
  option,
  name,
  number,
  onOptionChange,
}: OptionRow & { item: Question; number: number }) {
  const texts = lang.assessment.builder.forms.questionProperties.numberActivity
  return (
    <div className="ov-row">
      <NumberField
        name="optionNumber"
        aria-label={name}
        placeholder={`${texts.correctAnswerPlaceholder} ${number}`}
        readOnly={item.isProtected}
        value={textContent(option.optionText)}
        onChange={(optionText) => onOptionChange({ optionText })}
      />
      <span aria-hidden>±</span>
      <NumberField
        name="tolerance"
        aria-label={stringFormat(lang.assessmentAnswerOption.toleranceFor, name)}
        placeholder={texts.optionalTolerancePlaceholder}
        readOnly={item.isProtected}
        value={String(option.tolerance ?? '')}
        onChange={(typed) => onOptionChange({ tolerance: typed ? Math.abs(Number(typed)) : undefined })}
      />
    </div>
  )
}
