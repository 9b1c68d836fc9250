import { z } from 'zod'
import type { Question } from '#assessment/model/Question.ts'
import { cutTowers } from '#foundation/richText/cutTowers.ts'
import type { Answer } from '#question-types/rules/Answer.ts'
import { answerFormOf } from '#question-types/rules/answerFormOf.ts'
import { ENGINE_REFUSALS } from '../../../contract/assessmentEngine.ts'
import { id, line } from '../../http/fields.ts'
import { parseBody } from '../../http/readBody.ts'
import { readFields } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { cleanRichText } from '../../richText/cleanRichText.ts'
import { withoutOutsideMedia } from '../../richText/outsideMedia.ts'
import { type Drawing, POLL_CARD, toDrawing, toShownCard, toStoredDrawing } from '../polls/shownCard.ts'

/** Cleaning more rich text than this would keep the server from the class. */
const LONGEST_TEXT = 200_000

/** Of what is typed into a field, which is graded by rewriting it many times. */
const LONGEST_TYPED = 10_000

const text = z.string().max(LONGEST_TEXT).optional()
const typed = z.string().max(LONGEST_TYPED).overwrite(cutTowers).optional()
/** Container names are left behind: the order of the options says all. */
const optionAnswers = z
  .array(z.object({ activityOptionId: id }))
  .max(100)
  .optional()

export const SITTING = { userToken: line.optional(), studentAssessmentToken: line }

const SUBMISSION = z.object({
  ...SITTING,
  activityId: id,
  attemptId: id.optional(),
  basedOn: id.nullish(),
  round: line.optional(),
  skipped: z.boolean().optional(),
  // A device's clock that jumps must not cost the answer.
  responseTime: z.number().optional(),
  answer: text,
  optionAnswers,
  answers: z
    .array(z.object({ activityId: id, answer: typed, optionAnswers }))
    .max(500)
    .optional(),
  jsonAnswer: POLL_CARD.refine(
    ({ components = [] }) => components.map(({ blob }) => blob?.content).join('').length <= LONGEST_TEXT,
  ).optional(),
})

/** An answer as it came, on its way from one of a student's devices. */
export type Submission = Omit<z.infer<typeof SUBMISSION>, 'jsonAnswer'> & { drawing?: Drawing }

export function readSubmission(body: string): Submission {
  const { jsonAnswer, ...sent } = readFields(SUBMISSION, parseBody(body))
  return { ...sent, drawing: jsonAnswer && toDrawing(toShownCard(jsonAnswer)) }
}

/** Rules ask only whether there is one. */
const SOME_CARD = {}

/** The one form of answer that the question takes, cleaned. A drawing stands beside it, as JSON. */
export function readAnswer(question: Question, sent: Submission): { answer: Answer; card?: string } {
  const { answer = '', optionAnswers = [], answers = [], drawing } = sent
  const readers = {
    options: () => ({ answer: { optionAnswers } }),
    parts: () => ({ answer: { answers } }),
    text: () => {
      if (answer.length > LONGEST_TYPED) throw refusal(400, ENGINE_REFUSALS.invalidAnswer)
      return { answer: { answer: cutTowers(answer) } }
    },
    richText: () => ({ answer: { answer: withoutOutsideMedia(cleanRichText(answer)) } }),
    card: () =>
      drawing ? { answer: { jsonAnswer: SOME_CARD }, card: toStoredDrawing(drawing, question) } : { answer: {} },
  }
  return readers[answerFormOf(question)]()
}
