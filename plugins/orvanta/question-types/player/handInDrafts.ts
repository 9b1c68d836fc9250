import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { type AnswerReply, ENGINE_REFUSALS, type QuestionSetEntry } from '#tenant-server/contract/assessmentEngine.ts'
import { showLeftText } from '#ui-kit/modals/showLeftText.tsx'
import { hasContent, toHtml } from '../rules/plainText.ts'
import { type Draft, type Drafts, hasBegun, isOvertaken } from './Drafts.ts'
import { GIVEN_UP, type Line } from './Line.ts'
import type { Sitting } from './Sitting.ts'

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
  const { answer, responseTime, basedOn, round } = draft
  const sent = { ...answer, responseTime, studentAssessmentToken, activityId, attemptId, basedOn, round }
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
 * Once a student is through, what was begun goes too: a first answer as it stands, a changed one if it is whole. A text
 * that the question doesn't take, as it is too long, is shown once more. Answers the school's reason for each other that
 * it refuses. What the student has overtaken on another device is left out.
 */
export async function handInDrafts(desk: Desk, questionSet: readonly QuestionSetEntry[]): Promise<unknown[]> {
  const failures: unknown[] = []
  const { invalidAnswer } = lang.assessmentPlayer.errors
  for (const [questionId, draft] of desk.drafts.all) {
    const entry = questionSet.find((one) => one.questionId === questionId)
    if (isOvertaken(draft, entry)) {
      giveUpDraft(desk, questionId, draft)
      continue
    }
    const isWorthIt = entry?.questionStatus ? draft.isWhole : hasBegun(draft)
    if (!draft.attemptId && !entry?.numberOfRetriesRemaining) continue
    if (!draft.attemptId && !isWorthIt) {
      giveUpDraft(desk, questionId, draft, invalidAnswer)
      continue
    }
    try {
      const { isOvertaken, answer } = await sendDraft(desk, questionId, draft)
      // The same answer may come from another window that they have opened.
      if (isOvertaken && answer !== draft.answer.answer) giveUpDraft(desk, questionId, draft)
    } catch (reason) {
      const isInvalid = hasError(reason, ENGINE_REFUSALS.invalidAnswer)
      if (!isInvalid || !giveUpDraft(desk, questionId, draft, invalidAnswer)) failures.push(reason)
    }
  }
  return failures
}

/**
 * The student has answered the question elsewhere since, or `reason` says why the draft can't count. A text is shown once
 * more, and whether it was is answered.
 */
export function giveUpDraft(
  { drafts }: Pick<Desk, 'drafts'>,
  questionId: string,
  { answer }: Draft,
  reason = lang.assessmentPlayer.answeredElsewhere,
): boolean {
  drafts.drop(questionId)
  const { answer: written = '' } = answer
  // An editor's text begins with a paragraph or a list. A short answer is plain, and may well hold a tag.
  const text = /^<(?:p|ul|ol)[ >]/.test(written) ? written : toHtml(written)
  if (hasContent(text)) showLeftText(text, reason)
  return hasContent(text)
}
