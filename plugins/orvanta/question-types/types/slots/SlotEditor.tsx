/*
 * Edits the slots of a question in the builder: one component sets the kind that all slots share,
 * the other edits the options and feedback of a single slot. Neither keeps the question itself.
 * Each builds a changed copy from `questionData` and hands it to `onChange`, so the next render
 * shows the result.
 */
import { useRef } from 'react'
import { MAX_OPTIONS } from '#assessment/model/Constants.ts'
import type { Question } from '#assessment/model/Question.ts'
import { ANSWER_OPTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { FeedbackField } from '../../registry/builder/fields.tsx'
import { OVABQuestionHeaderAnswerOpType } from '../../registry/builder/headerItems.tsx'
import { OptionList } from '../../registry/builder/OptionList.tsx'
import type { BuilderProps } from '../../registry/parts.ts'
import { optionsOf, withOptions } from '../../rules/options.ts'
import { changeRow, rowsOf } from '../../rules/rows.ts'
import { changeKind, type KindChange, SLOT_KINDS, type SlotKind, slotKindOf } from '../../rules/slots.ts'

/**
 * `as const` keeps the values as literal keys, which the lookup in the texts needs to pass the
 * type check.
 */
const KIND_TEXTS = {
  DRAG_AND_DROP: 'dragAndDropAnswerOption',
  DROPDOWN: 'dropDownAnswerOption',
  SHORT_TEXT: 'shortTextAnswerOption',
} as const

/** Chooses how all slots are answered. */
export function SlotKindItem({ questionData, onChange, labelOnly }: BuilderProps & { labelOnly?: boolean }) {
  // The latest change of kind is handed to the next one. A ref will do, as nothing drawn depends
  // on it, and it is lost when the component goes.
  const last = useRef<KindChange>(undefined)
  const handleChange = (kind: SlotKind) => {
    last.current = changeKind(questionData, kind, last.current, { labelOnly })
    const { id } = ANSWER_OPTION_TYPES[kind]
    // The new kind and the slots changed for it go out in one call, so no render sees one without
    // the other. The slots are copied into an array of their own.
    onChange({ ...questionData, answerOptionCode: { id }, activities: [...last.current.to] })
  }
  return (
    <OVABQuestionHeaderAnswerOpType
      data={SLOT_KINDS.map((id) => ({ id, name: lang.assessmentQuestionFillBlank[KIND_TEXTS[id]] }))}
      value={slotKindOf(questionData)}
      disabled={questionData.isProtected}
      onChange={handleChange}
    />
  )
}

interface SlotEditorProps {
  of: BuilderProps
  index: number
  name: string
  /** The options are words of a text: without markup, and as many as the teacher likes. */
  isBlank?: boolean
}

/** The options and the feedback of one slot. */
export function SlotEditor({ of, index, name, isBlank }: SlotEditorProps) {
  const { questionData, showFeedback, onChange } = of
  const texts = lang.assessmentQuestionFillBlank
  const slot = rowsOf(questionData)[index]
  // The index may point past the last slot, and then there is nothing to edit.
  if (!slot) return null
  const kind = slotKindOf(questionData)
  const isDropdown = kind === 'DROPDOWN'
  // For dragging, only the first of these is shown, yet an edit is applied to the whole slot.
  // Their count also names a new blank option: after two, the next gets the number 3.
  const options = optionsOf(slot)
  // Replaces fields of this slot alone, but reports the whole question.
  const change = (fields: Partial<Question>) => onChange(changeRow(questionData, index, fields))
  return (
    <fieldset className="ovab-field ovab-slot-editor">
      <legend className="ovab-legend">{name}</legend>
      <OptionList
        of={of}
        owner={kind === 'DRAG_AND_DROP' ? withOptions(slot, options.slice(0, 1)) : slot}
        row={index}
        onEdit={(edit) => change(edit(slot))}
        field={isBlank || kind === 'SHORT_TEXT' ? 'plain' : 'rich'}
        least={isDropdown ? 2 : 1}
        most={isBlank ? Number.POSITIVE_INFINITY : MAX_OPTIONS}
        isMovable={isDropdown}
        showCorrect={isDropdown}
        addText={kind === 'DRAG_AND_DROP' ? undefined : texts.addAnswerOptionText}
        newOption={{
          activityId: slot.id,
          correct: !isDropdown,
          optionText: isBlank ? `${texts.markerOptionFallbackText} ${options.length + 1}` : '',
        }}
      />
      {showFeedback && (
        <FeedbackField
          name={name}
          value={slot.incorrectFeedback}
          placeholder={texts.feedbackPlaceholder}
          onChange={(incorrectFeedback) => change({ incorrectFeedback })}
        />
      )}
    </fieldset>
  )
}
