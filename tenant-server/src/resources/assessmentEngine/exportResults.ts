/*
 * Builds a table of a delivery's results and answers with it as CSV, in the words and number
 * format of the given language. The questions supply the heading, and `readStudentResults` turns
 * each student's result into a row. Headings follow the order of `listResultQuestions`, cells that
 * of the outline's stages, so columns fit only while both orders agree.
 */
import { formatLocale } from '#foundation/locale/formatLocale.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { round } from '#foundation/utils/numbers.ts'
import server from '#strings/en-US/server.json'
import { translateInto } from '#strings/loadLocaleBundles.ts'
import { csvAnswer } from '../../csv/csvAnswer.ts'
import type { Store } from '../../store/Store.ts'
import { nameOfWork } from '../classes/nameOfWork.ts'
import type { Delivery } from './records.ts'
import { listResultQuestions, readStudentResults } from './results.ts'

/** A row for each student, with the points of every question and the total. */
export async function exportResults(db: Store, delivery: Delivery, language?: string) {
  const words = await translateInto(language, server.exports)
  const questions = listResultQuestions(db, delivery)
  const write = (points: number) => points.toLocaleString(formatLocale(language))
  // `maxScore` is 0 for a question without points and for all of an unscored delivery; the heading
  // then names no points.
  const head = questions.map(({ maxScore }, index) =>
    stringFormat(maxScore ? words.scoredQuestion : words.question, index + 1, write(maxScore)),
  )
  // An empty score, as of a question without an attempt, stays an empty cell, and 0 stays 0; other
  // scores are rounded.
  const rows = await readStudentResults(db, delivery, (student) => [
    student.lastName,
    formatUserFullname({ firstName: student.firstName, namesakeLogin: student.namesakeLogin }),
    ...student.responses.map(({ score }) => score && round(score, -2)),
    // Who was absent hasn't got 0 points.
    student.hasStarted ? student.totalScore : '',
  ])
  const table = [[words.lastName, words.firstName, ...head, words.total], ...rows]
  return csvAnswer(`${nameOfWork(db, delivery.title || words.results, delivery.classId)}.csv`, table, language)
}
