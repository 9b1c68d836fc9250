import type { Question } from '#assessment/model/Question.ts'
import { PROMPT_CLASS } from '#foundation/richText/keptMarkup.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { readBlanks, replaceBlanks } from './blanks.ts'
import { toHtml } from './plainText.ts'
import { mapRows, removeRow, rowsOf, withRows } from './rows.ts'
import { generateNewActivity } from './slots.ts'

/** The question in the item bank's form: its text is `clozeText`, and every blank an input that names its slot. */
export function withBlankInputs(question: Question): Question {
  const { instructions = '', metadata } = question
  if (readBlanks(instructions).length === 0) return question
  const named = mapRows(question, (slot) => withClozeId(slot, slot.metadata?.clozeId || generateHouseId(false)))
  const clozeText = replaceBlanks(instructions, ({ index = -1, clozeId = clozeIdOf(rowsOf(named)[index]) }) =>
    clozeId ? writeInput(clozeId) : '',
  )
  return { ...named, instructions: '', metadata: { ...metadata, clozeText } }
}

/** What a blank begins with that no slot has yet: the slot that it had before, or the words that it stands for. */
export type BlankStart = (clozeId: string) => Question | string

/** Takes over an edited `clozeText`. Slots keep their order, new ones come last, and one without a blank goes. */
export function withClozeText(question: Question, clozeText: string, startOf: BlankStart): Question {
  const ids = new Set(readBlanks(clozeText).flatMap(({ clozeId }) => clozeId ?? []))
  const kept = rowsOf(question).filter((slot) => ids.delete(clozeIdOf(slot)))
  const added = [...ids].map((clozeId) => {
    const start = startOf(clozeId)
    if (typeof start !== 'string') return start
    return withClozeId(generateNewActivity(question.answerOptionCode?.id, toHtml(start), kept), clozeId)
  })
  return withRows({ ...question, metadata: { ...question.metadata, clozeText } }, [...kept, ...added])
}

/** Takes away a slot and its own blank, wherever in the text that stands. */
export function removeBlank(question: Question, index: number): Question {
  const doomed = clozeIdOf(rowsOf(question)[index])
  const clozeText = replaceBlanks(question.metadata?.clozeText ?? '', ({ clozeId = '' }) =>
    clozeId === doomed ? '' : writeInput(clozeId),
  )
  return removeRow({ ...question, metadata: { ...question.metadata, clozeText } }, index)
}

export function clozeIdOf(slot?: Question): string {
  return slot?.metadata?.clozeId ?? ''
}

function withClozeId(slot: Question, clozeId: string): Question {
  return { ...slot, metadata: { ...slot.metadata, clozeId } }
}

function writeInput(clozeId: string): string {
  return (
    `<input class="${PROMPT_CLASS}" type="text" autocomplete="off" autocorrect="off" autocapitalize="off" ` +
    `spellcheck="false" readonly data-cloze="${toHtml(clozeId)}" />`
  )
}
