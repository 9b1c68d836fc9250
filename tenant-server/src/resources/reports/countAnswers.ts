import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { foldCase } from '#foundation/locale/foldCase.ts'
import { type Answer, chosenIds } from '#question-types/rules/Answer.ts'
import { type AnswerForm, answerFormOf, typeNameOf } from '#question-types/rules/answerFormOf.ts'
import { onOneLine } from '#question-types/rules/formulas/onOneLine.ts'
import { optionsOf } from '#question-types/rules/options.ts'
import { hasContent, tidy, toHtml } from '#question-types/rules/plainText.ts'
import { rowsOf } from '#question-types/rules/rows.ts'
import type { QuestionResult } from '../../../contract/assessmentEngine.ts'
import type { AnswerCount } from '../../../contract/reports.ts'
import { compareNames } from '../../http/compareNames.ts'

type Row = Omit<AnswerCount, 'percentage'>

/** Stands for an answer without words. The page names it in the reader's language. */
const PICTURE = '<img alt="">'
const GAP = '…'

/** Every option of a choice in the teacher's order; for other questions the answers that were given, most frequent first. */
export function countAnswers(
  question: Question,
  given: readonly QuestionResult[],
  isRight: (response: QuestionResult) => boolean,
): Row[] {
  if (answerFormOf(question) === 'options' && typeNameOf(question) !== 'SORT') return countChoices(question, given)
  const wordsOf = describer(question)
  const rows = new Map<string, Row>()
  // Where case is scored, a row is spelt as those who were right spelt it.
  for (const response of [...given.filter(isRight), ...given.filter((one) => !isRight(one))]) {
    const words = wordsOf(response)
    const key = foldCase(words)
    const row = rows.get(key) ?? { answer: toHtml(words) || PICTURE, rawNumber: 0, correct: isRight(response) }
    rows.set(key, { ...row, rawNumber: row.rawNumber + 1 })
  }
  return [...rows.values()].sort((a, b) => b.rawNumber - a.rawNumber || compareNames(a.answer, b.answer))
}

function countChoices(question: Question, given: readonly QuestionResult[]): Row[] {
  return optionsOf(question).map(({ id, optionText = '', correct = false }, place) => ({
    answer: hasContent(optionText) ? optionText : letterAt(place),
    rawNumber: given.filter((response) => chosenIds(response).includes(id)).length,
    correct,
  }))
}

/** Puts responses into words. Those of the question are read once for all, as it may have thousands. */
function describer(question: Question): (response: QuestionResult) => string {
  const form = answerFormOf(question)
  const rows = rowsOf(question).map(({ id, instructions }) => ({ id, title: onOneLine(instructions) }))
  // A label can be dragged from one slot to another.
  const names = new Map([question, ...rowsOf(question)].flatMap((owner) => optionsOf(owner).map(nameOption)))
  const chosen = (answer?: Pick<Answer, 'optionAnswers'>) =>
    chosenIds(answer)
      .map((id) => names.get(id))
      .join(', ')
  const forms: Record<AnswerForm, (response: QuestionResult) => string> = {
    options: chosen,
    parts: ({ answers }) => {
      const parts = new Map(answers?.map((part) => [part.questionId, part]))
      const describePart = ({ id, title }: (typeof rows)[number]) => {
        const part = parts.get(id)
        return [title, tidy(part?.answer ?? '') || chosen(part) || GAP].filter(Boolean).join(': ')
      }
      return rows.map(describePart).join('; ')
    },
    text: ({ answer }) => tidy(answer ?? ''),
    richText: ({ answer }) => onOneLine(answer),
    card: () => '',
  }
  return forms[form]
}

const nameOption = ({ id, optionText }: QuestionOption, place: number) =>
  [id, onOneLine(optionText) || letterAt(place)] as const

const letterAt = (place: number) => String.fromCharCode('A'.charCodeAt(0) + place)
