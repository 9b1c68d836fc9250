/*
 * Reads and writes the rows of banks and shapes a bank for the client. A bank is a row in
 * `activity_bank` plus an entry in the drive; its questions and passages point to it by `bank_id`.
 * The functions here leave the entry itself alone.
 */
import type { Question } from '#assessment/model/Question.ts'
import type { Store } from '../../store/Store.ts'
import { selectQuestions } from '../assessments/questionRecords.ts'
import { mayUseQuestions } from '../assessments/rights.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import { toWire } from '../drive/core/toWire.ts'

/** The section is named so that the questions' index serves. */
const IN_BANK = 'section_id IS NULL AND bank_id = ?'

/**
 * The values go in by position, so they depend on the table's column order. A bank without a draft
 * stores null.
 */
export function insertBank(db: Store, id: string, draftId?: string): void {
  db.run('INSERT INTO activity_bank VALUES (?, ?)', id, draftId ?? null)
}

export function findDraftBank(db: Store, draftId: string): string | undefined {
  return db.value<string>('SELECT id FROM activity_bank WHERE draft_id = ?', draftId)
}

/** With its questions and passages. */
export function deleteBank(db: Store, id: string): void {
  db.run(`DELETE FROM question WHERE ${IN_BANK}`, id)
  db.run('DELETE FROM passage WHERE assessment_id IS NULL AND bank_id = ?', id)
  db.run('DELETE FROM activity_bank WHERE id = ?', id)
}

export function countBankQuestions(db: Store, id: string): number {
  return db.value<number>(`SELECT count(*) FROM question WHERE ${IN_BANK}`, id)!
}

/** The oldest first. */
export function listBankQuestions(db: Store, id: string): Question[] {
  // By ascending rowid, the reverse of the order in which the search lists questions.
  return selectQuestions(db, `${IN_BANK} ORDER BY question.rowid`, id)
}

/**
 * The fields after the spread win: `id` becomes the bank's own id, whatever `toWire` put there.
 */
export function bankToWire(reader: Reader, entry: Entry) {
  return {
    ...toWire(reader, entry),
    id: entry.objectId,
    parentCategoryObjectId: entry.parentId ?? undefined,
    editAccess: mayUseQuestions(reader, entry, 'edit'),
    activityCount: countBankQuestions(reader.db, entry.objectId),
  }
}
