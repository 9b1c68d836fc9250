/*
 * Edits the options of multiple-choice, sort, scale and true/false questions. The first three
 * share `OptionsAnswerEditor`, which looks up in `KINDS` how their rows differ; a scale adds a
 * picker that replaces the whole set of options, and true/false hands its answers to a component
 * of the question type. Whether feedback is shown is local state of the editor and never reaches
 * the question.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { translateOptionOrder } from '#foundation/locale/translateOptionOrder.ts'
import { Switch } from '#question-types/registry/builder/headerItems.tsx'
import { typeNameOf } from '#question-types/rules/answerFormOf.ts'
import { presetOf } from '#question-types/rules/likertPresets.ts'
import { addOption, newOption, optionsOf, swapOptions, withOptions } from '#question-types/rules/options.ts'
import { toHtml } from '#question-types/rules/plainText.ts'
import { TrueFalseAnswers } from '#question-types/types/true-false/TrueFalseAnswers.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import type { QuestionTypeName } from '../../model/Constants.ts'
import type { Question } from '../../model/Question.ts'
import { LikertTypeCombobox } from '../detail/pickers.tsx'
import { answerTexts, sharedTexts } from '../texts.ts'
import { type AnswerEditorProps, isMarked } from './AnswerEditorProps.ts'
import { OptionList, ownOption, pleaseEnterText } from './OptionList.tsx'
import { LikertOptionSets } from './optionSets.ts'

/**
 * `least` is the number of options that must stay, and `labelOf` gets an index that starts at 0.
 * What is left out counts as no.
 */
interface OptionsKind {
  least: number
  labelOf: (index: number) => string
  marksCorrect?: boolean
  hasFeedback?: boolean
  hint?: () => string
}

const byNumber = (index: number) => String(index + 1)

/**
 * Hints are functions because this table is built when the module loads, while the texts are to be
 * read at render.
 */
const KINDS: Partial<Record<QuestionTypeName, OptionsKind>> = {
  MULTIPLE_CHOICE: {
    least: 2,
    labelOf: translateOptionOrder,
    marksCorrect: true,
    hasFeedback: true,
    hint: () => lang.bank.markCorrect,
  },
  SORT: { least: 3, labelOf: byNumber, hint: () => lang.assessmentQuestionSort.pleaseArrange },
  LIKERT_SCALE: { least: 3, labelOf: byNumber, hasFeedback: true },
}

/** The options of a multiple-choice, sort or scale question. */
export function OptionsAnswerEditor({ item, invalidOptions, onEdit }: AnswerEditorProps) {
  // Works only for the types listed in `KINDS`: the assertions silence the compiler, and for
  // another type the destructuring would throw.
  const { least, labelOf, marksCorrect, hasFeedback, hint } = KINDS[typeNameOf(item)!]!
  const options = optionsOf(item)
  // Called for every kind, even for a sort that shows no switch, since a hook can't depend on a
  // condition.
  const [showFeedback, feedbackSwitch] = useOptionFeedback(item)
  return (
    <>
      <OptionList
        item={item}
        title={!item.isProtected && hint && <p className="help-block">{hint()}</p>}
        rows={options.map((option, index) => ({
          ...ownOption(onEdit, option, index),
          name: stringFormat(lang.assessmentAnswerOption.option, labelOf(index)),
          label: labelOf(index),
          ckeType: 'optionEditor',
          marksCorrect,
          showFeedback: hasFeedback && showFeedback,
          canDelete: options.length > least,
          validationMessage: isMarked(invalidOptions, { option: index }) && pleaseEnterText(),
        }))}
        addText={lang.assessmentQuestionMultipleChoice.addOption}
        onAddOption={() => onEdit(addOption)}
        onSwap={(a, b) => onEdit((question) => swapOptions(question, a, b))}
      />
      {hasFeedback && feedbackSwitch}
    </>
  )
}

export function LikertAnswerEditor(props: AnswerEditorProps) {
  const { item, onEdit } = props
  // Choosing a kind discards the present options, with their texts and feedback, for a fresh set.
  const handleKind = (id: string) => {
    // The texts are plain, so they are turned into HTML as the options expect. An unknown id
    // throws here, before anything is edited.
    const options = LikertOptionSets.getOptions(id).map((text) => newOption({ optionText: toHtml(text) }))
    // Options and scale id change in one edit, so the question never holds the words of one scale
    // under the id of another.
    onEdit((question) => ({ ...withOptions(question, options), optionSourceCode: { id } }))
  }
  return (
    <>
      <div className="ov-bank-kind">
        <Field label={sharedTexts().answerOptionTypeLbl}>
          {(control) => (
            <LikertTypeCombobox
              {...control}
              disabled={item.isProtected}
              value={presetOf(item)}
              onSelect={({ id }) => handleKind(id)}
            />
          )}
        </Field>
      </div>
      <OptionsAnswerEditor {...props} />
    </>
  )
}

export function TrueFalseAnswerEditor({ item, onEdit }: AnswerEditorProps) {
  // The disabled fieldset below locks every control inside it for a protected question; the
  // feedback switch stands outside and still works, as it only changes the view.
  const [showFeedback, feedbackSwitch] = useOptionFeedback(item)
  return (
    <>
      <fieldset className="ov-bank-fields ov-bank-true-false" disabled={item.isProtected}>
        <TrueFalseAnswers
          questionData={item}
          faults={[]}
          showFeedback={showFeedback}
          onChange={({ activityOptions }) => onEdit((question) => ({ ...question, activityOptions }))}
        />
      </fieldset>
      {feedbackSwitch}
    </>
  )
}

function useOptionFeedback(item: Question) {
  // Feedback on one option is enough to open it for all.
  const hasSome = optionsOf(item).some(({ feedback }) => feedback)
  return useFeedbackSwitch(hasSome, answerTexts().showHideOptionFeedbackPerAnswer)
}

/** Whether the rows show their feedback, and the switch for that. Feedback that has been written shows at once. */
export function useFeedbackSwitch(hasSome: boolean, label: string) {
  // `hasSome` counts only at the first render. Feedback added or removed later doesn't move the
  // switch, and turning it off hides the texts without deleting them.
  const [showFeedback, setShowFeedback] = useState(hasSome)
  // The tuple type lets callers take the state and the finished switch apart by position and place
  // the switch where they like.
  return [
    showFeedback,
    <Switch key="feedback" label={label} checked={showFeedback} onChange={setShowFeedback} />,
  ] as const
}
