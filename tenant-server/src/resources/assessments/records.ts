/*
 * Reads and writes the `assessment` and `assessment_section` tables, whose settings are JSON text
 * in a `content` column. Rows pass through `parsed` on the way out, and the writers turn content
 * back into text. The sections of one assessment are numbered by `sort_seq`, and an insert or a
 * delete shifts those behind it. Nothing here checks rights or opens a transaction: that is up to
 * the callers.
 */
import type { Store } from '../../store/Store.ts'
import type { Properties } from '../drive/core/properties.ts'
import type { AssessmentSettings, SectionSettings } from './shapes.ts'

export interface StoredAssessment {
  id: string
  lessonId: string | null
  /** That of a lesson has no entry, and keeps title and properties itself. */
  content: AssessmentSettings & { title?: string; properties?: Properties }
}

export interface StoredSection {
  id: string
  assessmentId: string
  cardId: string | null
  sortSeq: number
  content: SectionSettings
}

/**
 * The row as the database gives it, with `content` still as JSON text.
 */
type Row<Stored> = Omit<Stored, 'content'> & { content: string }

const SECTIONS = `SELECT section.id, assessment_id AS assessmentId, card_id AS cardId, sort_seq AS sortSeq, section.content
  FROM assessment_section section`

/** Leaves out the sections of cards that their lesson no longer has. */
const SHOWN = 'LEFT JOIN card ON card.id = card_id WHERE assessment_id = ? AND (card_id IS NULL OR card.id IS NOT NULL)'

const parsed = <Fields extends { content: string }>(row: Fields) => ({ ...row, content: JSON.parse(row.content) })

export function findAssessment(
  db: Store,
  value: string,
  by: 'id' | 'lesson_id' | 'draft_id' = 'id',
): StoredAssessment | undefined {
  // `by` becomes part of the SQL itself, so it must stay one of the listed column names. The value
  // is bound.
  const row = db.one<Row<StoredAssessment>>(
    `SELECT id, lesson_id AS lessonId, content FROM assessment WHERE ${by} = ?`,
    value,
  )
  return row && parsed(row)
}

/**
 * For an id that is there already only `content` changes. Its lesson and draft id stay as first
 * written, so later saves can leave `draftId` out.
 */
export function writeAssessment(db: Store, { id, lessonId, content }: StoredAssessment, draftId?: string): void {
  db.run(
    'INSERT INTO assessment VALUES (?, ?, ?, ?) ON CONFLICT (id) DO UPDATE SET content = excluded.content',
    ...[id, lessonId, draftId ?? null, JSON.stringify(content)],
  )
}

export function findSection(db: Store, id: string): StoredSection | undefined {
  const row = db.one<Row<StoredSection>>(`${SECTIONS} WHERE id = ?`, id)
  return row && parsed(row)
}

/** The section that was made for this card or draft before. */
export function findTwinSection(db: Store, assessmentId: string, cardId?: string, draftId?: string) {
  // In SQL nothing equals NULL, so a missing card or draft id matches no section, rather than all
  // those without one.
  const sql = `${SECTIONS} WHERE assessment_id = ? AND (card_id = ? OR draft_id = ?)`
  const row = db.one<Row<StoredSection>>(sql, assessmentId, cardId ?? null, draftId ?? null)
  return row && (parsed(row) as StoredSection)
}

/** In their order, which in a lesson is that of the cards. */
export function listSections(db: Store, assessmentId: string): StoredSection[] {
  // `sort_seq` decides only between sections whose card has the same ordinal or that have no card.
  // What is returned as `sortSeq` is the place in this list: stored 0, 2, 5 come out as 0, 1, 2.
  return db
    .all<Row<StoredSection>>(`${SECTIONS} ${SHOWN} ORDER BY card.ordinal, sort_seq`, assessmentId)
    .map((row, sortSeq) => ({ ...parsed(row), sortSeq }))
}

export function countQuestions(db: Store, assessmentId: string): number {
  // Uses the same condition as `listSections`, so questions in a section that isn't listed aren't
  // counted either.
  const sql = `SELECT count(*) FROM question
    WHERE section_id IN (SELECT section.id FROM assessment_section section ${SHOWN})`
  return db.value<number>(sql, assessmentId)!
}

export function countLessonQuestions(db: Store, lessonId: string): number {
  const assessment = findAssessment(db, lessonId, 'lesson_id')
  return assessment ? countQuestions(db, assessment.id) : 0
}

/** At its `sortSeq`, or at the end. */
export function insertSection(
  db: Store,
  section: Omit<StoredSection, 'sortSeq'> & { sortSeq?: number; draftId?: string },
): StoredSection {
  const { id, assessmentId, cardId, draftId, content } = section
  const sql = 'SELECT count(*) FROM assessment_section WHERE assessment_id = ?'
  const count = db.value<number>(sql, assessmentId)!
  // With three sections, a `sortSeq` of 7 or none gives 3. The count includes sections that
  // `listSections` leaves out.
  const sortSeq = Math.min(section.sortSeq ?? count, count)
  // Has to come before the insert, or the new row would be shifted too. Inserting at 1 of three
  // moves 1 and 2 to 2 and 3.
  shiftSections(db, assessmentId, sortSeq, 1)
  db.run(
    'INSERT INTO assessment_section VALUES (?, ?, ?, ?, ?, ?)',
    ...[id, assessmentId, cardId, draftId || null, sortSeq, JSON.stringify(content)],
  )
  return { id, assessmentId, cardId, sortSeq, content }
}

export function updateSection(db: Store, section: StoredSection): StoredSection {
  // Only the content is written, whatever place or card the given section names.
  db.run('UPDATE assessment_section SET content = ? WHERE id = ?', JSON.stringify(section.content), section.id)
  return section
}

export function deleteSection(db: Store, { id, assessmentId, sortSeq }: StoredSection): void {
  db.run('DELETE FROM assessment_section WHERE id = ?', id)
  // Needs the stored `sort_seq`, as `findSection` gives it, not the place from `listSections`.
  // After deleting 1 of 0 to 3, the sections at 2 and 3 move to 1 and 2.
  shiftSections(db, assessmentId, sortSeq, -1)
}

function shiftSections(db: Store, assessmentId: string, from: number, by: number): void {
  const sql = 'UPDATE assessment_section SET sort_seq = sort_seq + ? WHERE assessment_id = ? AND sort_seq >= ?'
  db.run(sql, by, assessmentId, from)
}
