import type { Question } from '#assessment/model/Question.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { refusal } from '../../http/refusal.ts'
import { inWorker } from '../../work/inWorker.ts'
import { cleanSentQuestion, withOwnIds } from './readQuestion.ts'

/** Characters. Cleaning more would keep the server from everybody. */
const MOST_HERE = 30_000
/** No page can save half as much. The school reads a question whole whenever somebody looks at it or answers it. */
const LONGEST = 8_000_000

/** `readQuestion`, which cleans a long question in another thread. */
export async function readQuestionAside(sent: object, id: string, newId: () => string): Promise<Question> {
  const { length } = JSON.stringify(sent)
  if (length > LONGEST) throw refusal(400, MESSAGE_KEYS.fileTooLarge)
  return withOwnIds(length > MOST_HERE ? await inWorker('cleanSentQuestion', sent) : cleanSentQuestion(sent), id, newId)
}
