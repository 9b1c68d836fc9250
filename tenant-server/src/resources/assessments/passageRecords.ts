/*
 * Reads and writes the rows of passages and turns them into the form that pages get. All reading
 * goes through `select`, which writing uses too, so a saved passage comes back just as a listed
 * one does. No rights are checked here; callers do that first.
 */
import type { Passage } from '#assessment/model/Question.ts'
import type { Store, Value } from '../../store/Store.ts'

/** What holds questions and passages: an assessment or a bank. */
export interface HolderIds {
  assessmentId?: string
  activityBankId?: string
}

interface Row {
  id: string
  assessment_id: string | null
  bank_id: string | null
  title: string
  text: string
  protected: number
  saved_at: number | null
}

export function findPassage(db: Store, id: string | null | undefined): Passage | undefined {
  return id ? select(db, 'id = ?', id)[0] : undefined
}

export function listPassages(db: Store, holder: HolderIds): Passage[] {
  // `IS` also matches null, which `=` never does. An assessment's passages have no bank, so that
  // column is compared with null.
  return select(db, 'assessment_id IS ? AND bank_id IS ? ORDER BY rowid', ...columnsOf(holder))
}

export function writePassage(db: Store, passage: Passage): Passage {
  const { id, title = '', passageText = '', isProtected = false } = passage
  // For an id that exists, only title and text change. Its holder and protection stay, whatever
  // the given passage says.
  db.run(
    `INSERT INTO passage VALUES (?, ?, ?, ?, ?, ?)
     ON CONFLICT DO UPDATE SET title = excluded.title, text = excluded.text`,
    ...[id, ...columnsOf(passage), title, passageText, Number(isProtected)],
  )
  return findPassage(db, id)!
}

export function isSameHolder(one: HolderIds, other: HolderIds): boolean {
  return one.assessmentId === other.assessmentId && one.activityBankId === other.activityBankId
}

const columnsOf = ({ assessmentId, activityBankId }: HolderIds) => [assessmentId ?? null, activityBankId ?? null]

function select(db: Store, where: string, ...values: Value[]): Passage[] {
  // The date comes from another table; a passage without a save there gets 0.
  const sql = `SELECT *, (SELECT saved_at FROM last_save WHERE record_id = id) AS saved_at FROM passage WHERE ${where}`
  return db.all<Row>(sql, ...values).map((row) => ({
    id: row.id,
    assessmentId: row.assessment_id ?? undefined,
    activityBankId: row.bank_id ?? undefined,
    title: row.title,
    passageText: row.text,
    isProtected: row.protected === 1,
    lastUpdatedOn: row.saved_at ?? 0,
  }))
}
