import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { Store } from '../../store/Store.ts'
import { enrol } from '../assessmentEngine/records.ts'
import { listDeliveryTokens, type Response, selectTrackers } from './records.ts'

/** Gives a student a response and a place in the tracker's assessments, unless they have them. */
export function addRecipient(db: Store, trackerId: string, studentId: string, group?: Response): void {
  db.run(
    `INSERT INTO assignment_response (id, tracker_id, account_id, group_response_id, status, submitted_at,
       first_submitted_at)
     VALUES (?, ?, ?, ?, ?, ?, ?) ON CONFLICT DO NOTHING`,
    ...[generateHouseId(), trackerId, studentId],
    ...[group?.id ?? null, group?.status ?? 'CREATED', group?.submittedAt ?? null, group?.firstSubmittedAt ?? null],
  )
  for (const token of listDeliveryTokens(db, trackerId)) enrol(db, token, studentId)
}

/** For a response that nobody has opened. */
export function removeRecipient(db: Store, { id, trackerId, studentId }: Response): void {
  db.run('DELETE FROM assignment_response WHERE id = ?', id)
  for (const token of listDeliveryTokens(db, trackerId))
    db.run('DELETE FROM student_delivery WHERE delivery_token = ? AND student_id = ?', token, studentId)
}

/** A student who joins a class gets its open assignments that were also meant for those to come. */
export function assignToNewcomer(db: Store, classId: string, studentId: string): void {
  for (const { id } of selectTrackers(db, 'class_id = ? AND takes_newcomers AND closed_at IS NULL', classId))
    addRecipient(db, id, studentId)
}
