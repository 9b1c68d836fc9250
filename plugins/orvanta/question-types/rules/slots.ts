import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { newTempId } from '#assessment/model/tempIds.ts'
import { ANSWER_OPTION_TYPES, QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { mapOptions, newOption, optionsOf, withOptions } from './options.ts'
import { rowsOf, withRows } from './rows.ts'

/** How all slots of a question are answered. */
export type SlotKind = keyof typeof ANSWER_OPTION_TYPES

export const SLOT_KINDS = Object.keys(ANSWER_OPTION_TYPES) as SlotKind[]

export function slotKindOf({ answerOptionCode }: Pick<Question, 'answerOptionCode'>): SlotKind {
  return kindOfCode(answerOptionCode?.id)
}

export function withSlots(question: Question, slots: readonly Question[]): Question {
  return withRows(question, slots, 0)
}

/** A slot whose one option, the correct one, has this rich text. */
export function generateNewActivity(
  code: string | undefined,
  optionText: string,
  slots: readonly Question[],
): Question {
  const id = newTempId()
  const slot = { id, activityType: slotType(kindOfCode(code)), sortSeq: slots.length }
  return withOptions(slot, [newOption({ activityId: id, optionText, correct: true })])
}

/** The slots for another way of answering. With `labelOnly` a dragged label loses the options behind it. */
export function convertActivities(code?: string, slots: readonly Question[] = [], { labelOnly = false } = {}) {
  const kind = kindOfCode(code)
  return slots.map((slot) => {
    const options = optionsOf(slot).slice(0, kind === 'DRAG_AND_DROP' && labelOnly ? 1 : undefined)
    const converted = withOptions({ ...slot, activityType: slotType(kind) }, options)
    return kind === 'DROPDOWN' ? mapOptions(converted, () => ({ correct: false })) : markSlot(converted, kind)
  })
}

/** Every typed answer is correct, and of a label only itself. The marks of a dropdown are the teacher's. */
export function markSlot(slot: Question, kind: SlotKind): Question {
  return kind === 'DROPDOWN'
    ? slot
    : mapOptions(slot, (_, index) => ({ correct: kind === 'SHORT_TEXT' || index === 0 }))
}

export function slotType(kind: SlotKind) {
  return { id: QUESTION_TYPES[kind === 'SHORT_TEXT' ? 'SHORT_TEXT' : 'MULTIPLE_CHOICE'].id }
}

/** What can be dragged: the first option of each slot. */
export function labelsOf(question: Question): QuestionOption[] {
  return rowsOf(question).flatMap((slot) => optionsOf(slot).slice(0, 1))
}

function kindOfCode(code?: string): SlotKind {
  return SLOT_KINDS.find((kind) => ANSWER_OPTION_TYPES[kind].id === code) ?? 'SHORT_TEXT'
}
