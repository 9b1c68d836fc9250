import { isPacked } from '#foundation/collab/isPacked.ts'
import type { Body, BusCall } from '../../bus/channels.ts'
import { areHeavy } from '../../codec/aside.ts'
import { unpackRecord } from '../../codec/unpackText.ts'
import type { Store } from '../../store/Store.ts'
import { inWorker } from '../../work/inWorker.ts'
import { Turns } from '../../work/Turns.ts'
import { findAddresses, type Member } from './records.ts'
import { showToLearners } from './shownToLearners.ts'

const heavyCards = new Turns(1)

/** Keeps a card that is shown at one of a session's addresses for those who join later, and opens what is on it. */
export function keepCard({ db, now, who, params }: BusCall<'session'>, part: string, body: Body) {
  if (body?.type !== 'showCard' || !body.data) return
  const [sessionToken, address] = [params.session, `${params.session}.${part}`]
  const open = (card: object) => showToLearners({ db, now, user: who.user ?? null }, { sessionToken, address }, card)
  const isHeavy = isPacked(body) && areHeavy(body.data)
  const card = isHeavy ? undefined : isPacked(body) ? unpackRecord(body.data) : body.data
  const id = db.value<number>(
    'INSERT OR REPLACE INTO class_session_card (session_token, address, message_id, card) VALUES (?, ?, ?, ?) RETURNING id',
    sessionToken,
    address,
    typeof body._uid === 'string' ? body._uid : null,
    JSON.stringify(body.data),
  )!
  return isHeavy ? unpackInTurn(db, { id, address }, open) : open(Object(card))
}

/** Only what is still the address's card when its turn comes is unpacked. */
function unpackInTurn(db: Store, row: { id: number; address: string }, open: (card: object) => void): Promise<void> {
  return heavyCards.take(async () => {
    const values = [row.id, row.address]
    const pieces = db.value<string>('SELECT card FROM class_session_card WHERE id = ? AND address = ?', ...values)
    if (!pieces) return
    try {
      open(Object(await inWorker('unpackRecord', JSON.parse(pieces))))
    } catch (error) {
      db.run('DELETE FROM class_session_card WHERE id = ? AND address = ?', ...values)
      throw error
    }
  })
}

export function dropCards(db: Store, sessionToken: string): void {
  db.run('DELETE FROM class_session_card WHERE session_token = ?', sessionToken)
}

/** The latest card that was shown to a learner, alone or together with others, as it came: plain, or a list of packed pieces. */
export function findLastCard(db: Store, member: Member, now: number) {
  const last = db.one<{ clientMsgId: string | null; card: string }>(
    `SELECT message_id AS clientMsgId, card FROM class_session_card
     WHERE address IN (SELECT value FROM json_each(?)) ORDER BY id DESC`,
    JSON.stringify(findAddresses(db, member, now)),
  )
  return last && { clientMsgId: last.clientMsgId ?? undefined, data: JSON.parse(last.card) }
}
