import { createStudentEngine } from '#assessment/services/AssessmentEngineService.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { ENGINE_REFUSALS } from '#tenant-server/contract/assessmentEngine.ts'
import { Drafts } from './Drafts.ts'
import { handInDrafts } from './handInDrafts.ts'
import { Line } from './Line.ts'

interface Asking {
  userToken?: string
  withSubmitted?: boolean
  /** Hears of each that the school keeps from this student. */
  onStranger?: (studentAssessmentToken: string) => unknown
}

/**
 * Hands in what was begun in assessments that ended while no page had them open, and `withSubmitted` also what has been
 * submitted in those that go on.
 */
export async function handInLeftDrafts(
  studentAssessmentTokens: readonly string[],
  { userToken, withSubmitted = false, onStranger }: Asking = {},
): Promise<void> {
  const engine = createStudentEngine(() => userToken)
  const sitting = { submitResponse: engine.submitAnswer }
  const warn = (reason: unknown) => ErrorLog.warn('handInLeftDrafts', reason)
  for (const studentAssessmentToken of studentAssessmentTokens) {
    const drafts = new Drafts(studentAssessmentToken)
    if (drafts.all.length === 0) continue
    const line = new Line()
    try {
      const { isOver, questionSet } = await line.ask(() => engine.getQuestionSet(studentAssessmentToken))
      const desk = { studentAssessmentToken, drafts, line, sitting }
      // Without its questions, what was only begun stays.
      if (isOver || withSubmitted) (await handInDrafts(desk, isOver ? questionSet : [])).forEach(warn)
    } catch (reason) {
      // On a shared device they may be another student's.
      if (hasError(reason, ENGINE_REFUSALS.notFound)) onStranger?.(studentAssessmentToken)
      warn(reason)
    }
  }
}
