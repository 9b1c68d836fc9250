/*
 * Keeps questions in their table, each in the list of a section or a bank. Some fields have
 * columns of their own, and the rest is JSON in `content`; `selectQuestions` puts the two together
 * and `textsOf` takes them apart. Places in a list count from 0, and inserting and deleting move
 * the later questions to keep them without gaps. These steps take several statements and open no
 * transaction, so that is up to the caller.
 */
import type { Question } from '#assessment/model/Question.ts'
import { maxPoints } from '#question-types/rules/maxPoints.ts'
import { plainText } from '#question-types/rules/plainText.ts'
import type { Store, Value } from '../../store/Store.ts'
import type { Reader } from '../drive/core/Entry.ts'
import { findPassage } from './passageRecords.ts'

/** A list of questions: a section or a bank. */
export type List = Pick<Question, 'assessmentSectionId' | 'activityBankId'>

interface Row {
  id: string
  section_id: string | null
  assessment_id: string | null
  bank_id: string | null
  draft_id: string | null
  sort_seq: number
  passage_id: string | null
  protected: number
  updated_at: number
  content: string
}

/**
 * One of the two is null for a question in the other kind of list, and `IS` matches null where `=`
 * would not. The values must come in the order of `columnsOf`.
 */
const IN_LIST = 'section_id IS ? AND bank_id IS ?'
const columnsOf = ({ assessmentSectionId, activityBankId }: List) => [
  assessmentSectionId ?? null,
  activityBankId ?? null,
]

/** Whole questions, as pages get them. `where` is ours, and may go on with an order. It asks for no right. */
export function selectQuestions(db: Store, where: string, ...values: Value[]): Question[] {
  const sql = `SELECT question.*, (SELECT assessment_id FROM assessment_section WHERE id = section_id) AS assessment_id
    FROM question WHERE ${where}`
  // The JSON is spread first, so the columns win over fields of the same name. The passage is
  // loaded anew for each question, so a change to it shows in all that use it.
  return db.all<Row>(sql, ...values).map((row) => ({
    ...JSON.parse(row.content),
    id: row.id,
    draftId: row.draft_id ?? undefined,
    assessmentId: row.assessment_id ?? undefined,
    assessmentSectionId: row.section_id ?? undefined,
    activityBankId: row.bank_id ?? undefined,
    sortSeq: row.sort_seq,
    passageId: row.passage_id ?? undefined,
    passage: findPassage(db, row.passage_id),
    isProtected: row.protected === 1,
    lastUpdatedOn: row.updated_at,
  }))
}

export function findQuestion(db: Store, id: string): Question | undefined {
  return selectQuestions(db, 'id = ?', id)[0]
}

/**
 * Only within the given list: the same draft id in another list isn't found. Questions without a
 * draft have null there, which `=` never matches.
 */
export function findDraft(db: Store, list: List, draftId = ''): Question | undefined {
  return selectQuestions(db, `${IN_LIST} AND draft_id = ?`, ...columnsOf(list), draftId)[0]
}

export function listQuestions(db: Store, list: List): Question[] {
  return selectQuestions(db, `${IN_LIST} ORDER BY sort_seq`, ...columnsOf(list))
}

export function listQuestionIds(db: Store, list: List): string[] {
  const sql = `SELECT id FROM question WHERE ${IN_LIST} ORDER BY sort_seq`
  return db.values<string>(sql, ...columnsOf(list))
}

/** Into the list that it names: at its `sortSeq`, or at the end. */
export function insertQuestion({ db, now }: Reader, question: Question, draftId?: string): void {
  const sql = `SELECT coalesce(max(sort_seq) + 1, 0) FROM question WHERE ${IN_LIST}`
  // One past the last place, or 0 for an empty list, where `max` gives null.
  const end = db.value<number>(sql, ...columnsOf(question))!
  // In a list with the places 0, 1 and 2, a `sortSeq` of 1 stays 1 and moves the last two to 2 and
  // 3, while 7 becomes 3 and moves nothing.
  const sortSeq = Math.min(question.sortSeq ?? end, end)
  // Has to come before the insert, or the new question would be moved along with the others.
  shift(db, question, sortSeq, 1)
  db.run(
    'INSERT INTO question VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)',
    ...[question.id, ...columnsOf(question), draftId || null, sortSeq, question.passageId ?? null],
    ...[Number(question.isProtected ?? false), now, now, ...textsOf(question)],
  )
}

/** Its place and protection stay. */
export function updateQuestion({ db, now }: Reader, question: Question): void {
  // Writes only these columns, so a `sortSeq`, list or `isProtected` in the given question has no
  // effect.
  db.run(
    'UPDATE question SET passage_id = ?, updated_at = ?, plain_text = ?, content = ? WHERE id = ?',
    ...[question.passageId ?? null, now, ...textsOf(question), question.id],
  )
}

export function deleteQuestion(db: Store, question: Question): void {
  db.run('DELETE FROM question WHERE id = ?', question.id)
  // Of the places 0, 1 and 2, deleting 1 turns 2 into 1. The place is taken from the given
  // question, so it must be as the database has it now.
  shift(db, question, question.sortSeq ?? 0, -1)
}

/** These questions are in the list from now on, in this order. */
export function orderQuestions(db: Store, list: List, ids: readonly string[]): void {
  const sql = 'UPDATE question SET section_id = ?, bank_id = ?, sort_seq = ? WHERE id = ?'
  // Numbers the given ids from 0 and moves them here from wherever they were. Questions that
  // aren't named keep their numbers, both in this list and in one that others have left.
  for (const [sortSeq, id] of ids.entries()) db.run(sql, ...columnsOf(list), sortSeq, id)
}

function shift(db: Store, list: List, from: number, by: number): void {
  db.run(`UPDATE question SET sort_seq = sort_seq + ? WHERE ${IN_LIST} AND sort_seq >= ?`, by, ...columnsOf(list), from)
}

/**
 * These are left out of `content`, since reading fills them from columns or other tables. A new
 * column needs its field here, or its value would be stored twice.
 */
const IN_COLUMNS = new Set(
  'id draftId assessmentId assessmentSectionId activityBankId sortSeq passageId passage isProtected lastUpdatedOn'.split(
    ' ',
  ),
)

function textsOf(question: Question): [plain: string, content: string] {
  const own = Object.entries(question).filter(([field]) => !IN_COLUMNS.has(field))
  const texts = [question.instructions, question.metadata?.clozeText]
  const plain = texts.map(plainText).join(' ')
  // `maxScore` is worked out at each write and replaces what was sent. The two texts are returned
  // in the order in which both statements bind them.
  return [plain.trim(), JSON.stringify({ ...Object.fromEntries(own), maxScore: maxPoints(question) })]
}
