import { ANSWER_OPTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { typeNameOf } from '#question-types/rules/answerFormOf.ts'
import { removeBlank } from '#question-types/rules/blankInputs.ts'
import { moveMarker, spotOf } from '#question-types/rules/markers.ts'
import { addOption, optionsOf, removeOption } from '#question-types/rules/options.ts'
import { mapRows, removeRow, rowsOf, withRows } from '#question-types/rules/rows.ts'
import { changeKind, generateNewActivity, type KindChange, slotKindOf } from '#question-types/rules/slots.ts'
import type { Question, QuestionOption } from '../../model/Question.ts'

export const LEAST_SLOTS = 2

export function editRow(question: Question, index: number, change: (row: Question) => Question): Question {
  return mapRows(question, (row, at) => (at === index ? change(row) : row))
}

/** A marker without a text, beside those before it. */
export function addSlot(question: Question): Question {
  const slots = rowsOf(question)
  const slot = generateNewActivity(question.answerOptionCode?.id, '', slots)
  return moveMarker(withRows(question, [...slots, slot]), slots.length, spotOf(slot, slots.length))
}

/** Of a label that is dragged only the first option counts. */
export function shownOptions(question: Question, slot?: Question): QuestionOption[] {
  return optionsOf(slot).slice(0, slotKindOf(question) === 'DRAG_AND_DROP' ? 1 : undefined)
}

export function addSlotOption(question: Question, index: number): Question {
  return editRow(question, index, (slot) => addOption(slot, { correct: slotKindOf(question) === 'SHORT_TEXT' }))
}

/** With its last option the slot goes. Nothing where too few would be left. */
export function deleteSlotOption(question: Question, index: number, option: number): Question | undefined {
  const slots = rowsOf(question)
  if (shownOptions(question, slots[index]).length > 1)
    return editRow(question, index, (slot) => removeOption(slot, option))
  const isCloze = typeNameOf(question) === 'CLOZE'
  if (slots.length <= LEAST_SLOTS && !(isCloze && slotKindOf(question) === 'SHORT_TEXT')) return undefined
  return isCloze ? removeBlank(question, index) : removeRow(question, index)
}

/** With the `last` change at hand, a way of answering that was only tried takes no choices from the next. */
export function withAnswerOptionType(question: Question, id: string, last: { current?: KindChange } = {}): Question {
  const answerOptionCode = Object.values(ANSWER_OPTION_TYPES).find((kind) => kind.id === id)
  last.current = changeKind(question, slotKindOf({ answerOptionCode }), last.current, { labelOnly: true })
  return { ...question, answerOptionCode, activities: [...last.current.to] }
}
