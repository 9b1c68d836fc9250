import { ENGINE_REFUSALS, type HandScore, type QuestionResult } from '../../../contract/assessmentEngine.ts'
import type { User } from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import { findSitting, listAttempts } from './records.ts'
import { toQuestionResult } from './results.ts'
import { denied, mayManage } from './rights.ts'

/** Gives the teacher's points to the last attempts; all of them, or none. */
export function scoreByHand(db: Store, user: User, scores: readonly HandScore[]): QuestionResult[] {
  return db.together(() =>
    scores.map(({ studentAssessmentToken: token, questionId, score }) => {
      const sitting = findSitting(db, token)
      if (!sitting || !mayManage(db, user, sitting.delivery)) throw denied()
      const last = listAttempts(db, token, { questionId }).at(-1)
      const maximum = last && sitting.delivery.settings.scored ? last.grade.maximum : 0
      const isValid = score === null || (score >= 0 && score <= maximum)
      if (!last || maximum === 0 || !isValid) throw refusal(400, ENGINE_REFUSALS.invalidScore)
      if (score === null) db.run('DELETE FROM hand_score WHERE attempt_seq = ?', last.seq)
      else db.run('INSERT OR REPLACE INTO hand_score VALUES (?, ?)', last.seq, score)
      return toQuestionResult(sitting, questionId, listAttempts(db, token, { questionId }))
    }),
  )
}
