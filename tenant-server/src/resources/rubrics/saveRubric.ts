/*
 * Checks the shape of a sent rubric and stores it, together with its entry in the drive, its files
 * and its effect on assignments. All of this runs inside one db.together, in an order that
 * matters: the former rubric is read before writeRubric replaces it, and gradings are deleted
 * before the check that refuses a new scale. The criteria pass through readCriteria, which settles
 * ids and cleans texts.
 */
import { z } from 'zod'
import { groomRubric, toStoredRubric } from '#assignments/rubrics/model/groomRubric.ts'
import type { RubricCriterion } from '#assignments/rubrics/model/Rubric.ts'
import { ASSIGNMENT_REFUSALS } from '../../../contract/assignments.ts'
import { id, line, loadedOn } from '../../http/fields.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { cleanRichText } from '../../richText/cleanRichText.ts'
import { followAll } from '../assignments/followAssignment.ts'
import { requireOfType } from '../assignments/rights.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { nameFiles } from '../drive/core/files.ts'
import { PROPERTY_FIELDS, readProperties } from '../drive/core/properties.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import { findFileIds } from '../files/findFileIds.ts'
import {
  findRubric,
  isUsedForGrading,
  listRunningClasses,
  responsesOfTeacher,
  type StoredRubric,
  scaleOf,
  writeRubric,
} from './records.ts'

const MOST_POINTS = 1_000_000

const text = z.string().max(50_000).optional()
const CELL = { id: id.optional(), teacherText: text, studentText: text, sortSequence: z.number().optional() }
/**
 * Points are whole numbers from -1,000,000 to 1,000,000, and a rating may come without any.
 */
const RATING = z.object({ ...CELL, value: z.number().int().min(-MOST_POINTS).max(MOST_POINTS).optional() })
const CRITERION = z.object({
  ...CELL,
  header: z.boolean().optional(),
  learningStandardItem: z.object({ id }).optional(),
  ratingList: z.array(RATING).min(1).max(50),
})

export const SAVED_RUBRIC = {
  ...PROPERTY_FIELDS,
  id: id.optional(),
  lastUpdatedOn: loadedOn,
  parentId: line.optional(),
  name: z.string().min(1).max(255),
  advanced: z.boolean().optional(),
  deleteGradedRubrics: z.boolean().optional(),
  criteriaList: z.array(CRITERION).min(2).max(200),
}

type SentRubric = Read<typeof SAVED_RUBRIC>

/** Stores a new or a changed rubric. Gradings that rest on it go only when the teacher has said so. */
export function saveRubric(actor: Actor, sent: SentRubric): Entry {
  const { db } = actor
  const { lastUpdatedOn } = sent
  const changes = { name: sent.name, properties: readProperties(sent) }
  return db.together(() => {
    const entry = sent.id
      ? updateEntry(actor, requireOfType(actor, sent.id, 'RUBRIC', 'edit'), { ...changes, lastUpdatedOn })
      : addEntry(actor, { ...changes, objectType: 'RUBRIC', objectId: actor.newId(), folderId: sent.parentId })
    const before = findRubric(db, entry.objectId)
    // Once stored as advanced, a rubric stays so, even if a page sends false or leaves the field
    // out.
    const advanced = Boolean(sent.advanced || before?.advanced)
    const rubric = { id: entry.objectId, advanced, criteriaList: readCriteria(actor, { ...sent, advanced }, before) }
    // Goes before the lock check, so that the check sees just the gradings that are left.
    if (sent.deleteGradedRubrics) deleteGradings(actor, rubric.id)
    // A new rubric has nothing stored before and passes. A graded one may still change, for
    // example in its texts, as long as scaleOf gives the same for both.
    if (before && isUsedForGrading(actor, rubric.id) && scaleOf(before) !== scaleOf(rubric))
      throw refusal(409, ASSIGNMENT_REFUSALS.rubricLocked)
    writeRubric(db, rubric)
    nameFiles(actor, entry, findFileIds(JSON.stringify(rubric)))
    // Runs after writeRubric, so that the assignments follow the rubric as it is now stored.
    for (const id of db.values<string>('SELECT id FROM assignment WHERE rubric_id = ?', rubric.id)) followAll(actor, id)
    return entry
  })
}

/** What was stored before keeps its id, which gradings name; all else gets a new one. */
function readCriteria({ newId }: Actor, { advanced, criteriaList }: SentRubric, before?: StoredRubric) {
  const grid = groomRubric({ advanced, criteriaList })
  // Each row needs as many ratings as the header: with three in the header and two in a row, a
  // rubric that isn't advanced is refused with 400.
  const isSquare = grid.table.every(({ performance }) => performance.length === grid.header.length)
  if (grid.table.length === 0 || !(advanced || isSquare)) throw refusal(400, 'error.invalid.request').at('criteriaList')
  // Holds the ids of rows and of ratings alike. Without a former rubric it is empty, so that each
  // cell gets a new id.
  const known = new Set(before?.criteriaList.flatMap((row) => [row, ...(row.ratingList ?? [])].map((cell) => cell.id)))
  // Deleting from the set gives true just once per id. If two cells are sent with the stored id
  // "a", the first keeps it and the second gets a new one, so no id is stored twice.
  const read = <Cell extends RubricCriterion>(cell: Cell): Cell => ({
    ...cell,
    id: cell.id && known.delete(cell.id) ? cell.id : newId(),
    teacherText: cleanRichText(cell.teacherText ?? ''),
    studentText: cleanRichText(cell.studentText ?? ''),
  })
  return toStoredRubric(grid).criteriaList.map((row) => ({ ...read(row), ratingList: row.ratingList?.map(read) }))
}

function deleteGradings(actor: Actor, rubricId: string): void {
  const { db } = actor
  // The SQL text is put into both statements as a subquery, and its parameters are the rubric and
  // then the classes.
  const [responses, classes] = [responsesOfTeacher('rubric_id'), listRunningClasses(actor)]
  db.run(`DELETE FROM assignment_grading WHERE response_id IN (${responses})`, rubricId, classes)
  db.run(
    `UPDATE assignment_response SET rubric_score = 0 WHERE rubric_score IS NOT NULL AND id IN (${responses})`,
    ...[rubricId, classes],
  )
}
