/*
 * Ties a started live delivery to a session of its class by storing the session's token and
 * tracker on the delivery row. The checks throw before anything is written. The database work then
 * runs as one group; only afterwards is the session synced and its presenter channel told, so that
 * both come after the binding is stored.
 */
import { ENGINE_REFUSALS } from '../../../contract/assessmentEngine.ts'
import { SESSION_MESSAGE_TYPES } from '../../../contract/sessions.ts'
import type { Session } from '../../auth/sessions.ts'
import { refusal } from '../../http/refusal.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { announceDelivery } from '../feed/announceDelivery.ts'
import { beginActivity } from '../sessions/activities.ts'
import type { SessionCall, SessionRow } from '../sessions/records.ts'
import { setPaused, syncSession, tell } from '../sessions/syncSession.ts'
import { noteTaught } from '../sessions/whoTeaches.ts'
import type { Delivery } from './records.ts'
import { denied } from './rights.ts'

/** Makes a live delivery the activity of its class's session, in place of whatever runs there. */
export function bindDelivery(
  call: SessionCall & Actor & { session: Session },
  delivery: Delivery,
  session: SessionRow,
): void {
  const { token: assessmentToken, assessmentId, assessmentSectionId, sessionToken } = delivery
  // Binding again to the same session does nothing, and as this comes first it raises no error
  // even once the delivery has ended.
  if (sessionToken === session.token) return
  // A delivery already bound elsewhere is refused here, so this never moves a binding from one
  // session to another.
  if (delivery.kind !== 'LIVE' || sessionToken || delivery.classId !== session.classId) throw denied()
  if (delivery.status !== 'STARTED') throw refusal(409, ENGINE_REFUSALS.ended)
  call.db.together(() => {
    beginActivity(call, session)
    const sql = 'UPDATE delivery SET session_token = ?, tracker_id = ? WHERE token = ?'
    call.db.run(sql, session.token, session.trackerId, assessmentToken)
    setPaused(call, session.token, false)
    const { title, classId } = delivery
    announceDelivery(call, { type: 'ASSESSMENT_TRACKER', id: assessmentToken, title, classId })
  })
  noteTaught(call, session.token, call.session.browser)
  syncSession(call, session.token)
  const started = { assessmentId, assessmentToken, assessmentSectionId }
  tell(call, `${session.token}.presenter`, SESSION_MESSAGE_TYPES.ASSESSMENT_STARTED, started)
}
