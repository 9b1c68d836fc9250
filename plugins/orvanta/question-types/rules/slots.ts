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

/**
 * The slots for another way of answering, in which no wrong choice becomes the label or an accepted answer. With `labelOnly`
 * a dragged label loses the options behind it.
 */
export function convertActivities(code?: string, slots: readonly Question[] = [], { labelOnly = false } = {}) {
  const kind = kindOfCode(code)
  return slots.map((slot) => {
    const all = optionsOf(slot)
    const key = all.filter(({ correct }) => correct)
    const labelFirst = [...new Set([...key, ...all])]
    const options = {
      DROPDOWN: all,
      DRAG_AND_DROP: labelFirst.slice(0, labelOnly ? 1 : undefined),
      SHORT_TEXT: key.length > 0 ? key : all,
    }
    const converted = withOptions({ ...slot, activityType: slotType(kind) }, options[kind])
    return kind === 'DROPDOWN' ? mapOptions(converted, () => ({ correct: false })) : markSlot(converted, kind)
  })
}

/** The slots before and after their last change to another way of answering. */
export interface KindChange {
  kind: SlotKind
  from: readonly Question[]
  to: readonly Question[]
}

/** Answers the slots in another way. One that was only tried since the `last` change takes no choices from the next. */
export function changeKind(
  question: Question,
  kind: SlotKind,
  last?: KindChange,
  look?: { labelOnly?: boolean },
): KindChange {
  const slots = rowsOf(question)
  const isTried = last && answersOf(slots) === answersOf(last.to)
  const before = isTried ? last.kind : slotKindOf(question)
  const from = isTried ? slots.map((slot, at) => withOptions(slot, optionsOf(last.from[at]))) : slots
  const back = from.map((slot) => ({ ...slot, activityType: slotType(kind) }))
  const to = before === kind ? back : convertActivities(ANSWER_OPTION_TYPES[kind].id, from, look)
  return { kind: before, from, to }
}

/** Without the ids, which change with the first save. */
const answersOf = (slots: readonly Question[]) =>
  JSON.stringify(
    slots.map((slot) => optionsOf(slot).map(({ optionText = '', correct = false }) => [optionText, correct])),
  )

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
