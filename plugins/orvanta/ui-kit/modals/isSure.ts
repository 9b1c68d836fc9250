import { lang } from '#foundation/locale/lang.ts'
import { ask, noOrYes, type Question } from './ask.tsx'

interface Doubt extends Omit<Question, 'answers'> {
  /** The button that goes on. */
  act: string
  /** The button that doesn't. */
  stay?: string
  /** Nothing brings back what the act takes away. */
  isFinal?: boolean
}

/** Whether the user means it. The focus begins on the way back. */
export async function isSure(doubt: Doubt): Promise<boolean> {
  return (await ask(toQuestion(doubt)).answer) === 'yes'
}

/** The same for an owner who may have to close the question. */
export function toQuestion({ act, stay = lang.elementModal.cancelLabel, isFinal, ...question }: Doubt): Question {
  return { defaultAnswer: 'no', ...question, answers: noOrYes(stay, act, isFinal && 'caution') }
}
