import { SCHOOL_TIME, START_ANSWERS } from '#tenant-server/contract/paths.ts'
import { noteSchoolTime } from '../utils/schoolTime.ts'
import type { Reply } from './repeatRequest.ts'

type Answers = Record<string, Pick<Reply, 'status'> & { body: unknown }>

let answers: Answers | undefined

/** What the school has written into the page for its start. It counts once: whoever asks again wants to know it anew. */
export function takeStartAnswer(method: string, path: string): Reply | undefined {
  answers ??= read()
  const question = `${method} /${path}`
  const answer = answers[question]
  delete answers[question]
  return answer && { status: answer.status, text: JSON.stringify(answer.body) }
}

/** A page that comes from a file, or from the bundler, brings none. */
function read(): Answers {
  const element = globalThis.document?.getElementById(START_ANSWERS.element)
  // Whoever saves the page as a file gives no sign-in away with it.
  element?.remove()
  noteSchoolTime(Number(element?.getAttribute(SCHOOL_TIME.attribute)), Date.now() - performance.now())
  try {
    return JSON.parse(element?.textContent || '{}')
  } catch {
    // The document broke off on its way, so the page asks by itself.
    return {}
  }
}
