/*
 * Connects rubrics to the drive, which describes, copies and removes its entries through this
 * object. The rubric's row shares its id with the drive entry.
 */
import type { Kind } from '../drive/core/Kind.ts'
import { findRubric, isUsedForGrading, rubricToWire, writeRubric } from './records.ts'

export const rubricKind: Kind = {
  describe(reader, { objectId }, { answers }) {
    const rubric = findRubric(reader.db, objectId)
    // An entry without a stored rubric adds no fields.
    return rubric
      ? { ...rubricToWire(reader.db, rubric, answers), usedInGradedAssignment: isUsedForGrading(reader, objectId) }
      : {}
  },
  copy({ db }, original, copy, { answers }) {
    const rubric = findRubric(db, original.objectId)
    if (!rubric) return
    // One who may not see answers copies the student's view, so teacher texts that differ from the
    // student's don't pass into the copy.
    const { criteriaList = [] } = answers ? rubric : rubricToWire(db, rubric, false)
    writeRubric(db, { ...rubric, criteriaList, id: copy.objectId })
  },
  rows: ({ objectId }) => [['rubric', 'id = ?', objectId]],
  remove: ({ db }, { objectId }) => void db.run('DELETE FROM rubric WHERE id = ?', objectId),
}
