import { z } from 'zod'
import { POLL_REFUSALS } from '../../../contract/polls.ts'
import { id, line } from '../../http/fields.ts'
import { parseBody } from '../../http/readBody.ts'
import { readFields } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { type Drawing, POLL_CARD, toDrawing, toShownCard } from './shownCard.ts'

/**
 * Characters of rich text on a card. Cleaning more here would keep the server from the class. A long request is read in another
 * thread, as the teacher's own texts come back with each drawing.
 */
const LONGEST_TEXT = { here: 100_000, aside: 500_000 }

/** Who answers and when is not read from it. */
const SENT_ANSWER = z.object({
  id: id.optional(),
  activityId: id,
  from: line.optional(),
  /** A drawing in progress, which the page hands in as the poll ends. */
  isDraft: z.boolean().optional(),
  answer: z.string().optional(),
  optionAnswers: z.array(z.object({ id: line.optional(), activityOptionId: line.optional() })).optional(),
  jsonAnswer: POLL_CARD.optional(),
})

/** An answer as it came. */
export type SentAnswer = Omit<z.infer<typeof SENT_ANSWER>, 'jsonAnswer'> & {
  /** Without the looks of its card, which are the question's. */
  drawing?: Drawing
}

export function readSentAnswer(source: unknown, longestText = LONGEST_TEXT.here): SentAnswer {
  const { jsonAnswer, ...sent } = readFields(SENT_ANSWER, source)
  const texts = jsonAnswer?.components?.map(({ blob }) => blob?.content).join('') ?? ''
  if (texts.length > longestText) throw refusal(400, POLL_REFUSALS.tooLong)
  if (!jsonAnswer) return sent
  const { styles: _, _bgLocalPath: __, components = [], ...shown } = toShownCard(jsonAnswer)
  return { ...sent, drawing: toDrawing({ ...shown, components }) }
}

/** The same for the body of a request. */
export function readAnswerBody(text: string): SentAnswer {
  const body = readFields({ pollQuestionResponse: z.unknown() }, parseBody(text))
  return readSentAnswer(body.pollQuestionResponse, LONGEST_TEXT.aside)
}
