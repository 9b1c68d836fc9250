import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { Store } from '../../store/Store.ts'
import type { Actor } from '../drive/core/Entry.ts'
import type { SessionCall } from '../sessions/records.ts'
import { type Delivery, findDelivery } from './records.ts'
import { stopDelivery } from './runningDelivery.ts'
import { type DeliveryWish, startDelivery } from './startDelivery.ts'

/** A delivery that each of the students takes when they like. `enrol` adds one later, `findStudent` has their token. */
export function startSelfPaced(teacher: Actor, wish: Omit<DeliveryWish, 'kind'>): Delivery {
  return startDelivery(teacher, { ...wish, kind: 'SELF_PACED' })
}

export function closeSelfPaced(call: SessionCall, assessmentToken: string): void {
  const delivery = findDelivery(call.db, assessmentToken)
  if (delivery) stopDelivery(call, delivery)
}

/** Takes a student's answers, so that they begin anew under the same token. What is still on its way from before counts no more. */
export function resetStudent(db: Store, studentToken: string): void {
  db.together(() => {
    db.run('DELETE FROM attempt WHERE student_token = ?', studentToken)
    db.run(
      `UPDATE student_delivery SET status = 'CREATED', place = NULL, started_at = NULL, marks = ?
       WHERE token = ?`,
      ...[JSON.stringify({ seen: [], skipped: [], flagged: [], round: generateHouseId() }), studentToken],
    )
  })
}
