import { z } from 'zod'
import type { Question } from '#assessment/model/Question.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import type { Answer } from '#question-types/rules/Answer.ts'
import { answerFormOf } from '#question-types/rules/answerFormOf.ts'
import { ENGINE_REFUSALS } from '../../../contract/assessmentEngine.ts'
import { id } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { cleanRichText } from '../../richText/cleanRichText.ts'
import { findOutsideMedia, leaveOutMedia, withoutOutsideMedia } from '../../richText/outsideMedia.ts'
import { countBesideInk, isTooMuchBesideInk, POLL_CARD, toShownCard } from '../polls/shownCard.ts'

/** Cleaning more rich text than this would keep the server from the class. */
const LONGEST_TEXT = 200_000

/** Of what is typed into a field, which is graded by rewriting it many times. */
const LONGEST_TYPED = 10_000

const text = z.string().max(LONGEST_TEXT).optional()
const typed = z.string().max(LONGEST_TYPED).optional()
/** Container names are left behind: the order of the options says all. */
const optionAnswers = z
  .array(z.object({ activityOptionId: id }))
  .max(100)
  .optional()

export const ANSWER_FIELDS = {
  answer: text,
  optionAnswers,
  answers: z
    .array(z.object({ activityId: id, answer: typed, optionAnswers }))
    .max(500)
    .optional(),
  jsonAnswer: POLL_CARD.refine(
    ({ components = [] }) => components.map(({ blob }) => blob?.content).join('').length <= LONGEST_TEXT,
  ).optional(),
}

export type AnswerFields = z.infer<z.ZodObject<typeof ANSWER_FIELDS>>

/** The one form of answer that the question takes, cleaned. */
export function readAnswer(question: Question, sent: AnswerFields): Answer {
  const { answer = '', optionAnswers = [], answers = [], jsonAnswer } = sent
  const readers = {
    options: () => ({ optionAnswers }),
    parts: () => ({ answers }),
    text: () => {
      if (answer.length > LONGEST_TYPED) throw refusal(400, ENGINE_REFUSALS.invalidAnswer)
      return { answer }
    },
    richText: () => ({ answer: withoutOutsideMedia(cleanRichText(answer)) }),
    card: () => ({ jsonAnswer: jsonAnswer && readCard(toShownCard(jsonAnswer), question) }),
  }
  return readers[answerFormOf(question)]()
}

function readCard(card: NewCard, question: Question): NewCard {
  if (isTooMuchBesideInk(countBesideInk(card), () => question)) throw refusal(400, ENGINE_REFUSALS.invalidAnswer)
  return JSON.parse(leaveOutMedia(JSON.stringify(card), findOutsideMedia(card), question))
}
