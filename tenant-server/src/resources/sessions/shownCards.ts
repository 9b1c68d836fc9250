import type { Body } from '../../bus/channels.ts'
import { unpackRecord } from '../../codec/unpackText.ts'
import type { Store } from '../../store/Store.ts'
import { findGroupIds, findRunning, type Member } from './records.ts'

/** Keeps a card that is shown at an address, for those who join later. */
export function keepCard(db: Store, sessionToken: string, address: string, body: Body): void {
  if (body?.type !== 'showCard' || !body.data) return
  const isPacked = Array.isArray(body.data) && !body.uncompressed
  const card = isPacked ? unpackRecord(body.data) : body.data
  db.run(
    'INSERT OR REPLACE INTO class_session_card (session_token, address, message_id, card, pieces) VALUES (?, ?, ?, ?, ?)',
    sessionToken,
    address,
    typeof body._uid === 'string' ? body._uid : null,
    JSON.stringify(card),
    isPacked ? JSON.stringify(body.data) : null,
  )
}

export function dropCards(db: Store, sessionToken: string): void {
  db.run('DELETE FROM class_session_card WHERE session_token = ?', sessionToken)
}

/** The latest card that was shown to a learner, alone or together with others, as it came: plain, or a list of packed pieces. */
export function findLastCard(db: Store, { sessionToken, userToken, studentId }: Member, now: number) {
  const { classId = null } = findRunning(db, sessionToken, now) ?? {}
  const groups = findGroupIds(db, classId, studentId).map((id) => `group.${id}`)
  const addresses = ['learner', `user.${userToken}`, ...groups].map((part) => `${sessionToken}.${part}`)
  const last = db.one<{ clientMsgId: string | null; card: string }>(
    `SELECT message_id AS clientMsgId, coalesce(pieces, card) AS card FROM class_session_card
     WHERE address IN (SELECT value FROM json_each(?)) ORDER BY id DESC`,
    JSON.stringify(addresses),
  )
  return last && { clientMsgId: last.clientMsgId ?? undefined, data: JSON.parse(last.card) }
}
