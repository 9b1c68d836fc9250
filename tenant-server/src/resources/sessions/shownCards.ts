import type { Body } from '../../bus/channels.ts'
import { unpackRecord } from '../../codec/unpackText.ts'
import type { Store } from '../../store/Store.ts'
import { inWorker } from '../../work/inWorker.ts'
import { Turns } from '../../work/Turns.ts'
import { findGroupIds, findRunning, type Member } from './records.ts'

/** Packed cards of more characters, such as those that hold a photo, would keep the server from the class. */
const LARGEST_UNPACKED_AT_ONCE = 250_000
/** Stands for such a card until it is unpacked. */
const NOT_YET = '{}'

const heavyCards = new Turns(1)

/** Keeps a card that is shown at an address, for those who join later. */
export function keepCard(db: Store, sessionToken: string, address: string, body: Body): Promise<void> | undefined {
  if (body?.type !== 'showCard' || !body.data) return
  const isPacked = Array.isArray(body.data) && !body.uncompressed
  const pieces = isPacked ? JSON.stringify(body.data) : null
  const isHeavy = pieces !== null && pieces.length > LARGEST_UNPACKED_AT_ONCE
  db.run(
    'INSERT OR REPLACE INTO class_session_card (session_token, address, message_id, card, pieces) VALUES (?, ?, ?, ?, ?)',
    sessionToken,
    address,
    typeof body._uid === 'string' ? body._uid : null,
    isHeavy ? NOT_YET : JSON.stringify(isPacked ? unpackRecord(body.data) : body.data),
    pieces,
  )
  return isHeavy ? unpackInTurn(db, address) : undefined
}

/** Only what is still the address's card when its turn comes is unpacked. */
function unpackInTurn(db: Store, address: string): Promise<void> {
  return heavyCards.take(async () => {
    const { pieces } =
      db.one<{ pieces: string | null }>(
        'SELECT pieces FROM class_session_card WHERE address = ? AND card = ?',
        address,
        NOT_YET,
      ) ?? {}
    if (!pieces) return
    try {
      const card = JSON.stringify(await inWorker('unpackRecord', JSON.parse(pieces)))
      db.run('UPDATE class_session_card SET card = ? WHERE address = ? AND pieces = ?', card, address, pieces)
    } catch (error) {
      db.run('DELETE FROM class_session_card WHERE address = ? AND pieces = ?', address, pieces)
      throw error
    }
  })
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
