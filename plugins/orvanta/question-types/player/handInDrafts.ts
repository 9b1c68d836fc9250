import { type Draft, type Drafts, isBegun } from '#classes/learner/assessment/Drafts.ts'
import type { Sitting } from '#classes/learner/assessment/Sitting.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { AnswerReply, QuestionSetEntry } from '#tenant-server/contract/assessmentEngine.ts'
import { GIVEN_UP, type Line } from './Line.ts'

/** One student's drafts, and their way to the school. */
export interface Desk {
  studentAssessmentToken: string
  drafts: Drafts
  line: Line
  sitting: Pick<Sitting, 'submitResponse'>
}

/** However often it is sent, it goes under one id. A refused answer is a draft again. */
export async function sendDraft(
  { studentAssessmentToken, drafts, line, sitting }: Desk,
  activityId: string,
  { attemptId = generateHouseId(), ...draft }: Draft,
): Promise<AnswerReply> {
  const sent = { ...draft.answer, responseTime: draft.responseTime, studentAssessmentToken, activityId, attemptId }
  drafts.keep(activityId, { ...draft, attemptId })
  try {
    const reply = await line.ask(() => sitting.submitResponse(sent), { outlivesPlayer: true })
    drafts.drop(activityId)
    if (reply.isLate) showNotice({ type: 'warning', text: lang.assessmentPlayer.late, timeout: 8000 })
    return reply
  } catch (reason) {
    if (reason !== GIVEN_UP) drafts.keep(activityId, draft)
    throw reason
  }
}

/**
 * Once a student is through, what was begun goes too: a first answer as it stands, a changed one if it is whole. Answers
 * the school's reason for each that it refuses.
 */
export async function handInDrafts(desk: Desk, questionSet: readonly QuestionSetEntry[]): Promise<unknown[]> {
  const failures: unknown[] = []
  for (const [questionId, draft] of desk.drafts.all) {
    const entry = questionSet.find((one) => one.questionId === questionId)
    const isWorthIt = entry?.questionStatus ? draft.isWhole : isBegun(draft.answer)
    if (!draft.attemptId && !(entry?.numberOfRetriesRemaining && isWorthIt)) continue
    await sendDraft(desk, questionId, draft).catch((reason) => failures.push(reason))
  }
  return failures
}
