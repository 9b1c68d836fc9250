import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { typeNameOf } from './answerFormOf.ts'
import { optionsOf } from './options.ts'
import { markSlot, slotKindOf } from './slots.ts'

/** The options that answer a question, or one of its rows or slots. Those of a Sort are all, in their right order. */
export function keyOptions(question: Question, part: Question = question): QuestionOption[] {
  if (typeNameOf(question) === 'SORT') return optionsOf(question)
  return optionsOf(hasSlots(question) ? markSlot(part, slotKindOf(question)) : part).filter(({ correct }) => correct)
}

/** Its parts are blanks in a text or markers on a picture. */
export function hasSlots(question: Pick<Question, 'activityType'>): boolean {
  const name = typeNameOf(question)
  return name === 'CLOZE' || name === 'LABEL_AN_IMAGE'
}
