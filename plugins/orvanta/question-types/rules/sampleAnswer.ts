/*
 * Builds an answer from the question itself, in the shape that its answer form asks for.
 * answerFormOf picks one of five builders: the one for parts hands each row to answerPart, the
 * others work on the question as a whole. Essays and cards have no key to copy, so they get fixed
 * content.
 */
import type { Question } from '#assessment/model/Question.ts'
import { type Answer, choosing, type PartAnswer } from './Answer.ts'
import { type AnswerForm, answerFormOf } from './answerFormOf.ts'
import { hasSlots, keyOptions } from './keyOptions.ts'
import { optionsOf } from './options.ts'
import { plainText } from './plainText.ts'
import { rowsOf } from './rows.ts'
import { labelsOf, slotKindOf } from './slots.ts'

const ESSAY = '<p>Trees drop their leaves to save water in winter.</p>'
const LEAF = { id: 'leaf', type: 'text', styles: { left: '120px', top: '160px', width: '520px', height: '120px' } }

/** For the demo school and for tests: a complete answer, right or wrong where the question has a key. */
export function sampleAnswer(question: Question, isRight = true): Answer {
  const key = keyOptions(question)
  const answers: Record<AnswerForm, () => Answer> = {
    options: () => {
      const others = optionsOf(question).filter((option) => !key.includes(option))
      // A wrong answer is the first option outside the key: with 2 and 4 as the key of 2, 3, 4 it
      // is 3. Where the key takes in all options, as an order does, it is the key backwards.
      const chosen = isRight && key.length > 0 ? key : others.length > 0 ? others.slice(0, 1) : key.toReversed()
      return { optionAnswers: chosen.map(({ id }) => ({ activityOptionId: id })) }
    },
    parts: () => ({ answers: rowsOf(question).map((row, index) => answerPart(question, row, index, isRight)) }),
    // A right answer without any text in its key falls back to 7, too.
    text: () => ({ answer: (isRight && plainText(key[0]?.optionText)) || '7' }),
    richText: () => ({ answer: key[0] ? `<p>${isRight ? plainText(key[0].optionText) : '2x'}</p>` : ESSAY }),
    card: () => ({
      jsonAnswer: { id: question.id, components: [{ ...LEAF, blob: { content: '<p>An oak leaf</p>' } }] },
    }),
  }
  return answers[answerFormOf(question)]()
}

function answerPart(question: Question, row: Question, index: number, isRight: boolean): PartAnswer {
  const [key] = keyOptions(question, row)
  const kind = hasSlots(question) ? slotKindOf(question) : 'DROPDOWN'
  if (kind === 'SHORT_TEXT') return { activityId: row.id, answer: isRight ? plainText(key?.optionText) : 'dog' }
  // Each slot gets the label of the slot before it, and the first, by at(-1), the last one: Sun
  // and Hill change places.
  const wrong = kind === 'DROPDOWN' ? optionsOf(row).find(({ correct }) => !correct) : labelsOf(question).at(index - 1)
  return choosing(row.id, (isRight ? key : wrong)?.id ?? '')
}
