import type { Question } from '#assessment/model/Question.ts'
import { readingsOf } from '#foundation/locale/readNumber.ts'
import { number } from './kinds/written.ts'
import { signsOf } from './typedAnswers.ts'

/**
 * Whoever types 1.414 may mean 1414: the reading that is right counts, else the one of the student's page. But nobody writes
 * the zeros of 1.500 for one and a half where the page reads thousands.
 */
export function chooseReading(question: Question, answer: string, typed: string): string {
  const readings = readingsOf(typed).filter((reading) => reading === answer || !/\..*0$/.test(reading))
  const isRight = (reading: string) => number.judge?.(question, { answer: reading }, signsOf())?.parts[0]?.isRight
  return (readings.includes(answer) && readings.find(isRight)) || answer
}
