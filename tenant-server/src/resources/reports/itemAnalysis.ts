/*
 * Works out, question by question, how the students of one delivery answered. A summary lists the
 * questions and tells which of them have a right answer; an analysis then counts the answers to a
 * single one and measures how hard it was and how well it parts strong students from weak ones.
 * Both ask hasKey whether a question can be judged, so they agree on it.
 */
import type { Question } from '#assessment/model/Question.ts'
import { onOneLine } from '#question-types/rules/formulas/onOneLine.ts'
import { isCompound } from '#question-types/rules/isCompound.ts'
import { keyOptions } from '#question-types/rules/keyOptions.ts'
import { isBlankOption } from '#question-types/rules/options.ts'
import { rowsOf } from '#question-types/rules/rows.ts'
import { REPORT_CONSTANTS } from '#reports/model/REPORT_CONSTANTS.ts'
import type { QuestionResult } from '../../../contract/assessmentEngine.ts'
import type { ItemDetails, ItemSummary } from '../../../contract/reports.ts'
import type { Store } from '../../store/Store.ts'
import { type Delivery, listAttempts, listQuestions } from '../assessmentEngine/records.ts'
import { toQuestionResult } from '../assessmentEngine/results.ts'
import { denied } from '../classes/rights.ts'
import { countAnswers } from './countAnswers.ts'
import { isAnswered, readTakers } from './deliveries.ts'
import { discrimination, ratio } from './figures.ts'

export function summarizeItems(db: Store, { token }: Delivery): ItemSummary[] {
  return listQuestions(db, token).map((question, sortSeq) => ({
    id: question.id,
    sortSeq,
    type: question.activityType?.id ?? '',
    text: onOneLine(question.instructions),
    hasCorrectAnswer: hasKey(question),
  }))
}

export async function analyseItem(db: Store, delivery: Delivery, id: string): Promise<ItemDetails> {
  const questions = listQuestions(db, delivery.token)
  const question = questions.find((one) => one.id === id)
  if (!question) throw denied()
  // The keys of all questions are needed here, since a taker's strength counts right answers in
  // the whole delivery. A question without a key adds nothing, whatever its status says.
  const keyed = new Set(questions.filter(hasKey).map((one) => one.id))
  const isRight = (response: QuestionResult) => keyed.has(response.questionId) && response.responseStatus === 'CORRECT'
  const all = await readTakers(db, delivery, ({ student, responses }) => ({
    student,
    strength: responses.filter(isRight).length,
    responses: responses.filter(({ questionId }) => questionId === id),
  }))
  // Those who are equally strong stay in the order of their names.
  const ranked = all.sort((a, b) => b.strength - a.strength)
  const responses = ranked.flatMap(({ student, responses }) =>
    responses.map((listed) => {
      // A shortened answer is read again in full, or long answers that differ only near their ends
      // would be counted as one.
      if (!listed.isCut) return listed
      const attempts = listAttempts(db, student.token, { questionId: id, isWhole: true })
      return toQuestionResult({ delivery, student }, id, attempts)
    }),
  )
  const takers = responses.length
  const given = responses.filter(isAnswered)
  const rows = [
    ...countAnswers(question, given, isRight),
    { answer: '', rawNumber: takers - given.length, correct: false },
  ]
  // Null says that there is nothing to judge, where 0 would say that nobody was right. With 2
  // right among 4 takers the difficulty is 0.5.
  const isJudged = keyed.has(id) && takers > 0
  return {
    id,
    instructions: question.instructions ?? '',
    difficulty: isJudged ? ratio(responses.filter(isRight).length, takers, 2) : null,
    discriminationValue: isJudged ? discrimination(responses.map(isRight)) : null,
    answers: rows.map((row) => ({ ...row, percentage: takers && ratio(100 * row.rawNumber, takers, 1) })),
  }
}

/**
 * For a compound question one row with an option that isn't blank is enough.
 */
function hasKey(question: Question): boolean {
  const typeId = question.activityType?.id ?? ''
  if (REPORT_CONSTANTS.NO_CORRECT_ANSWER.includes(typeId)) return false
  const parts = isCompound(typeId) ? rowsOf(question) : [question]
  return parts.some((part) => keyOptions(question, part).some((option) => !isBlankOption(option)))
}
