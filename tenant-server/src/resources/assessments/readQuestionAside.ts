import type { Question } from '#assessment/model/Question.ts'
import { inWorker } from '../../work/inWorker.ts'
import { cleanSentQuestion, withOwnIds } from './readQuestion.ts'

/** Characters. Cleaning more would keep the server from everybody. */
const MOST_HERE = 30_000

/** `readQuestion`, which cleans a long question in another thread. */
export async function readQuestionAside(sent: object, id: string, newId: () => string): Promise<Question> {
  const isLong = JSON.stringify(sent).length > MOST_HERE
  return withOwnIds(isLong ? await inWorker('cleanSentQuestion', sent) : cleanSentQuestion(sent), id, newId)
}
