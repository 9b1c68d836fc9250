/*
 * Tells the drive how to deal with an entry that is an assessment: what to show of it, how to copy
 * it and which rows are its own. The entry's objectId serves as the assessment's id throughout. A
 * copy that gets no content still gets a bare assessment through createEmpty.
 */
import type { Actor, Entry } from '../drive/core/Entry.ts'
import type { Kind } from '../drive/core/Kind.ts'
import { copyAssessment } from './copyAssessment.ts'
import { countQuestions, findAssessment, writeAssessment } from './records.ts'
import { settingsToWire } from './toWire.ts'

const createEmpty = ({ db }: Actor, { objectId }: Entry) =>
  writeAssessment(db, { id: objectId, lessonId: null, content: {} })

export const assessmentKind: Kind = {
  describe({ db }, { objectId }) {
    // If no assessment is found, the description consists of the two counts alone.
    const [assessment, count] = [findAssessment(db, objectId), countQuestions(db, objectId)]
    return { ...(assessment && settingsToWire(assessment)), activityCount: count, questionCount: count }
  },
  summarize: ({ db }, { objectId }) => ({ activityCount: countQuestions(db, objectId) }),
  copy(actor, original, copy, { answers }) {
    // There is no question without its answer.
    const assessment = answers ? findAssessment(actor.db, original.objectId) : undefined
    // The bare one is written when the answers may not be copied, and also when the original isn't
    // found.
    if (assessment) copyAssessment(actor, assessment, copy)
    else createEmpty(actor, copy)
  },
  // Questions carry only their section's id, so they are reached through the sections of the
  // assessment.
  rows: ({ objectId }) => [
    ['assessment', 'id = ?', objectId],
    ['assessment_section', 'assessment_id = ?', objectId],
    ['passage', 'assessment_id = ?', objectId],
    ['question', 'section_id IN (SELECT id FROM assessment_section WHERE assessment_id = ?)', objectId],
  ],
  remove: ({ db }, { objectId }) => void db.run('DELETE FROM assessment WHERE id = ?', objectId),
  createEmpty,
}
