import type { Question } from '#assessment/model/Question.ts'
import type { Random } from '#foundation/utils/shuffleArray.ts'
import type { Answer } from '../Answer.ts'
import type { Fault } from '../Fault.ts'
import type { StudentQuestion } from '../StudentQuestion.ts'
import type { Signs } from '../typedAnswers.ts'

export interface Judgement {
  /** One for each row or slot, or one for the whole question. */
  parts: { activityId: string; isRight: boolean }[]
  /** The options that were chosen, or the accepted answers that were typed. */
  optionIds: string[]
}

/** What one type of question does differently from the others. */
export interface TypeRules {
  /** Made of rows or slots. */
  isCompound?: boolean
  /** Each accepted answer has its own points; `none`: the question asks for an opinion. */
  points?: 'perOption' | 'none'
  /** Makes the parts that the type needs out of those that are there. */
  fit(question: Question): Question
  faults(question: Question): Fault[]
  /** Leaves out what the form offered and nobody used. */
  trim?(question: Question): Question
  /** The order in which a student gets the parts; their keys are still in them. */
  arrange?(question: Question, random: Random): Question
  /** The parts that a student gets of an arranged question. */
  toStudent?(question: Question): Partial<StudentQuestion>
  /** Whether a student may send the answer as it is. */
  isSendable(question: StudentQuestion, answer: Answer): boolean
  /** Nothing where there is no key. It refuses what can't be an answer to the question. */
  judge?(question: Question, answer: Answer, signs: Signs): Judgement | undefined
}
