import { hasContent } from '#question-types/rules/plainText.ts'
import type { Store } from '../../store/Store.ts'
import { closeSelfPaced } from '../assessmentEngine/selfPaced.ts'
import type { Reader } from '../drive/core/Entry.ts'
import type { SessionCall } from '../sessions/records.ts'
import { isGivenBack, listDeliveryTokens, type Response, selectResponses, setStatus, type Tracker } from './records.ts'

/** Nobody works on it any more. What was begun is turned in as it stands, so that it can be scored. */
export function closeAssignment(call: SessionCall & Reader, { id, isClosed }: Tracker): void {
  if (isClosed) return
  const { db, now, user } = call
  db.together(() => {
    for (const work of listBegunWork(db, id)) setStatus(db, work, 'COMPLETED', { at: now, wishedAt: now, by: user?.id })
    db.run('UPDATE assignment_tracker SET closed_at = ? WHERE id = ?', now, id)
    for (const token of listDeliveryTokens(db, id)) closeSelfPaced(call, token)
  })
}

/**
 * Work that is under way, and was turned in once or holds a text, a file or an answer. A group has its lesson from the start,
 * which counts once it was changed.
 */
export function listBegunWork(db: Store, trackerId: string): Response[] {
  const holdsMore = `SELECT text, EXISTS (
        SELECT 1 FROM drive_entry held LEFT JOIN lesson ON lesson.id = object_id
        WHERE parent_id = folder_id AND deleted = 0 AND (held.id IS NOT lesson_id OR revision > 0))
      OR EXISTS (SELECT 1 FROM attempt JOIN student_delivery sitter ON sitter.token = student_token
        JOIN assignment_assessment held USING (delivery_token)
        WHERE held.tracker_id = response.tracker_id AND student_id IN (
          SELECT account_id FROM assignment_response WHERE id = response.id OR group_response_id = response.id)) AS holdsMore
    FROM assignment_response response WHERE id = ?`
  const where = "tracker_id = ? AND group_response_id IS NULL AND response.status = 'OPENED'"
  return selectResponses(db, where, trackerId).filter((work) => {
    if (isGivenBack(work)) return true
    const held = db.one<{ text: string; holdsMore: number }>(holdsMore, work.id)!
    return held.holdsMore === 1 || hasContent(held.text)
  })
}
