import type { AnswerReply, Sitting } from '#classes/learner/assessment/Sitting.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { ENGINE_REFUSALS, type QuestionSetEntry } from '#tenant-server/contract/assessmentEngine.ts'
import type { Answer } from '../rules/Answer.ts'
import { plainText } from '../rules/plainText.ts'
import { type Draft, type Drafts, isBegun } from './Drafts.ts'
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
    return reply
  } catch (reason) {
    if (reason !== GIVEN_UP) drafts.keep(activityId, draft)
    throw reason
  }
}

/** When the assessment is over, a begun answer to a question without an attempt goes as it stands. */
export async function handInDrafts(
  desk: Desk,
  questionSet: readonly QuestionSetEntry[],
  onFailure: (reason: unknown) => unknown,
): Promise<void> {
  const { drafts } = desk
  for (const [questionId, draft] of drafts.all) {
    const hasAttempt = questionSet.some((entry) => entry.questionId === questionId && entry.questionStatus)
    if (draft.isLate || !(draft.attemptId || (!hasAttempt && isBegun(draft.answer)))) continue
    await sendDraft(desk, questionId, draft).catch((reason) => {
      if (hasError(reason, ENGINE_REFUSALS.ended)) drafts.keep(questionId, { ...draft, isLate: true })
      else onFailure(reason)
    })
  }
  tellOfLate(drafts)
}

/** The student can read and copy what was written, until the notice is closed. */
function tellOfLate(drafts: Drafts): void {
  const late = drafts.all.filter(([, { isLate }]) => isLate)
  if (late.length === 0) return
  const texts = late.map(([, { answer }]) => textOf(answer)).filter(Boolean)
  const written = texts.length > 0 ? [lang.activitylib.labels.yourAnswerLbl, ...texts] : []
  showNotice({
    type: 'warning',
    text: [lang.assessmentPlayer.tooLate, ...written].join('<br/>'),
    timeout: 0,
    onHidden: () => {
      for (const [questionId] of late) drafts.drop(questionId)
    },
  })
  // Said a second time, it has closed the notice before, which let go of them.
  for (const [questionId, draft] of late) drafts.keep(questionId, draft)
}

function textOf({ answer, answers = [] }: Answer): string {
  return [answer, ...answers.map((part) => part.answer)].map(plainText).filter(Boolean).join(', ')
}
