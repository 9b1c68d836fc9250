/*
 * Stores the points a teacher gives by hand and returns each question's result with them included.
 * Every score is checked and written in turn within one transaction, so a refusal at any of them
 * undoes those before it.
 */
import { ENGINE_REFUSALS, type HandScore, type QuestionResult } from '../../../contract/assessmentEngine.ts'
import { refusal } from '../../http/refusal.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { noteSave } from '../saves/lastSaves.ts'
import { findSitting, listAttempts } from './records.ts'
import { toQuestionResult } from './results.ts'
import { denied, mayManage } from './rights.ts'

/** Gives the teacher's points to the last attempts; all of them, or none. */
export function scoreByHand(teacher: Actor, scores: readonly HandScore[]): QuestionResult[] {
  const { db, user } = teacher
  return db.together(() =>
    scores.map(({ studentAssessmentToken: token, questionId, score, lastUpdatedOn }) => {
      // Looked up for each score, because one list may mix students and deliveries.
      const sitting = findSitting(db, token)
      if (!sitting || !mayManage(db, user, sitting.delivery)) throw denied()
      const last = listAttempts(db, token, { questionId }).at(-1)
      // A maximum of 0 stands for "can't be scored": no attempt yet, or a delivery without
      // scoring. With a maximum of 5, anything from 0 to 5 passes, and so does null, but 6 is
      // refused.
      const maximum = last && sitting.delivery.settings.scored ? last.grade.maximum : 0
      const isValid = score === null || (score >= 0 && score <= maximum)
      if (!last || maximum === 0 || !isValid) throw refusal(400, ENGINE_REFUSALS.invalidScore)
      // Another window may have scored it, or the student answered again.
      noteSave(teacher, `${token}/${last.id}`, lastUpdatedOn, last.lastUpdatedOn)
      // Null takes the teacher's points away again. They hang on the attempt and not on the
      // question, so a later answer doesn't inherit them.
      if (score === null) db.run('DELETE FROM hand_score WHERE attempt_seq = ?', last.seq)
      else db.run('INSERT OR REPLACE INTO hand_score VALUES (?, ?)', last.seq, score)
      // Read again, since the attempts listed above don't have the new score yet.
      return toQuestionResult(sitting, questionId, listAttempts(db, token, { questionId }))
    }),
  )
}
