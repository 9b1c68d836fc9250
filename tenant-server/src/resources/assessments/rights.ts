/*
 * Decides whether a reader may use the questions of an assessment or a bank, and loads the records
 * on the way. The `require` functions go from an id to the stored record, then to the drive entry
 * whose rights count, and ask `mayUseQuestions`. They return what they found, so callers needn't
 * look it up again, and refuse with `denied` whether a record is absent or a right is.
 * `openAssessment` and `findRealEntry` only look things up.
 */
import type { Passage, Question } from '#assessment/model/Question.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import { findEntry, realEntry } from '../drive/core/findEntry.ts'
import { rightsOf } from '../drive/core/rightsOf.ts'
import { findPassage, type HolderIds } from './passageRecords.ts'
import { findQuestion } from './questionRecords.ts'
import { findAssessment, findSection, type StoredAssessment, type StoredSection } from './records.ts'
import type { Target } from './shapes.ts'

/** Questions hold their answers, so reading them is the right to answers. */
export type QuestionRight = 'answers' | 'edit' | 'copy'

/** An assessment or a bank, with the entry whose rights it has. */
export interface Holder extends HolderIds {
  entry: Entry
}

/** Where questions are put. */
export interface Place extends Holder {
  assessmentSectionId?: string
}

export interface OpenAssessment extends Holder {
  assessmentId: string
  assessment: StoredAssessment
}

/** What doesn't exist and what is forbidden are refused in the same words. */
export const denied = () => refusal(403, MESSAGE_KEYS.accessDenied)

/**
 * Three things must hold: the user is staff, has the permission for this kind of entry, and has
 * the rights on the entry itself. An entry that isn't a bank, such as a lesson, needs the
 * assessment permission.
 */
export function mayUseQuestions(reader: Reader, entry: Entry, right: QuestionRight): boolean {
  const { user } = reader
  const permission = entry.objectType === 'ACTIVITYBANK' ? 'ITEM_BANK_ACCESS' : 'ASSESSMENT_ACCESS'
  if (user?.type !== 'STAFF' || !user.permissions.includes(permission)) return false
  const rights = rightsOf(reader, entry)
  // Editing or copying isn't enough without the right to answers.
  return rights.answers && rights[right]
}

/** By its own id, its entry's, a link's or its lesson's. It asks for no right. */
export function openAssessment(db: Store, id: string): OpenAssessment | undefined {
  const own = findAssessment(db, id)
  // An assessment of a lesson has no entry, so the lesson's entry is used, and its rights count.
  const entry = findRealEntry(db, own?.lessonId ?? id)
  // A stored assessment whose entry can't be found counts as absent. `saveAssessment` relies on
  // this to notice a deleted one.
  if (!entry) return undefined
  // Reached without `own` when the id was that of an entry, a link or a lesson. The entry's
  // `objectId` then leads to the assessment, for a lesson through the `lesson_id` column.
  const assessment = own ?? findAssessment(db, entry.objectId, entry.objectType === 'LESSON' ? 'lesson_id' : 'id')
  return assessment && { entry, assessment, assessmentId: assessment.id }
}

export function requireAssessment(reader: Reader, id: string | undefined, right: QuestionRight): OpenAssessment {
  const found = id ? openAssessment(reader.db, id) : undefined
  if (!found || !mayUseQuestions(reader, found.entry, right)) throw denied()
  return found
}

export function requireBank(reader: Reader, id: string, right: QuestionRight): Holder {
  const entry = findRealEntry(reader.db, id)
  if (entry?.objectType !== 'ACTIVITYBANK' || !mayUseQuestions(reader, entry, right)) throw denied()
  return { entry, activityBankId: entry.objectId }
}

export function requireHolder(
  reader: Reader,
  { assessmentId, activityBankId }: HolderIds,
  right: QuestionRight,
): Holder {
  // The assessment wins if both ids are there. With neither, `requireAssessment` gets no id and
  // refuses.
  if (assessmentId || !activityBankId) return requireAssessment(reader, assessmentId, right)
  return requireBank(reader, activityBankId, right)
}

export function requireSection(
  reader: Reader,
  id: string,
  right: QuestionRight,
): OpenAssessment & { section: StoredSection; assessmentSectionId: string } {
  const section = findSection(reader.db, id)
  if (!section) throw denied()
  // A section has no rights of its own; those of its assessment count.
  return { ...requireAssessment(reader, section.assessmentId, right), section, assessmentSectionId: id }
}

/** The section or bank that a request wants to put questions into. */
export function requirePlace(reader: Reader, { assessmentSectionId, activityBankId = '' }: Target): Place {
  // The section wins if both were sent. With neither, the bank lookup gets an empty id.
  if (assessmentSectionId) return requireSection(reader, assessmentSectionId, 'edit')
  return requireBank(reader, activityBankId, 'edit')
}

export function requireQuestion(reader: Reader, id: string, right: QuestionRight): Place & { question: Question } {
  const question = findQuestion(reader.db, id)
  if (!question) throw denied()
  // The section comes from the stored question, not from the request, so the place is where the
  // question is now.
  return { ...requireHolder(reader, question, right), assessmentSectionId: question.assessmentSectionId, question }
}

export function requirePassage(reader: Reader, id: string, right: QuestionRight): Holder & { passage: Passage } {
  const passage = findPassage(reader.db, id)
  if (!passage) throw denied()
  return { ...requireHolder(reader, passage, right), passage }
}

/** What its author has protected stays so for everybody else, wherever they take it. */
export function isProtectedFrom({ user }: Reader, entry: Entry): boolean {
  return entry.protected && entry.authorId !== user?.id
}

/**
 * Rights are asked of the entry that `realEntry` gives, which for a link isn't the one that the id
 * named.
 */
export function findRealEntry(db: Store, id: string): Entry | undefined {
  const entry = findEntry(db, id)
  return entry && realEntry(db, entry)
}
