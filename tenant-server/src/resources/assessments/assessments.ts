/*
 * Answers the HTTP routes for assessments, their sections, and archive import and export. A route
 * names the access it needs, declares the shape of its fields where it takes some, and leaves the
 * work to helpers. The require functions settle the caller's rights and hand over the stored rows,
 * the save, copy and delete helpers write, and the toWire functions shape the reply. The
 * single-property saves are first turned into a small record, so they run through the same save
 * helpers as the full ones. The imports start a job instead of doing the work within the request.
 */
import { z } from 'zod'
import { LARGEST_ARCHIVE } from '../../../contract/paths.ts'
import { id, loadedOn } from '../../http/fields.ts'
import { readFields } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { isGone } from '../../store/isGone.ts'
import { findParent } from '../drive/core/destination.ts'
import { refuseUnseen } from '../saves/lastSaves.ts'
import { copySection } from './copyAssessment.ts'
import { exportAssessment } from './exportAssessment.ts'
import { importAssessment } from './importAssessment.ts'
import { noteChange } from './noteChange.ts'
import { listQuestionIds, listQuestions } from './questionRecords.ts'
import { deleteSection, listSections } from './records.ts'
import { reorderSections } from './reorder.ts'
import { denied, requireAssessment, requireQuestion, requireSection } from './rights.ts'
import { saveAssessment } from './saveAssessment.ts'
import { saveSection } from './saveSection.ts'
import { optionalId, position, SAVED_ASSESSMENT, SAVED_PROPERTY, SAVED_SECTION } from './shapes.ts'
import { assessmentToWire, readWholeAssessment, readWholeSection, sectionToWire } from './toWire.ts'

export const assessments = resource({
  'POST /assessment/fullyLoaded': {
    access: 'ASSESSMENT_ACCESS',
    body: { id },
    answer: (call) => readWholeAssessment(call, requireAssessment(call, call.body.id, 'answers')),
  },
  'POST /assessment/fullyLoadedActivity': {
    access: 'ASSESSMENT_ACCESS',
    body: { assessmentId: id, id },
    answer: (call) => {
      const { question } = requireQuestion(call, call.body.id, 'answers')
      // The right to the question is not enough: it must also belong to the assessment named in
      // the body. A question of assessment A asked for under B is denied, and so is one that has
      // no assessmentId.
      if (question.assessmentId !== call.body.assessmentId) throw denied()
      return question
    },
  },
  /** A lesson asks this to count each card's questions, so they come as ids alone. */
  'POST /assessment/findLBASectionsByAssessmentId': {
    access: 'ASSESSMENT_ACCESS',
    body: { id },
    answer: (call) =>
      listSections(call.db, requireAssessment(call, call.body.id, 'answers').assessmentId).map((section) => ({
        ...sectionToWire(section),
        activities: listQuestionIds(call.db, { assessmentSectionId: section.id }).map((id) => ({ id })),
      })),
  },
  'POST /assessment/saveProperties': {
    access: 'ASSESSMENT_ACCESS',
    body: SAVED_ASSESSMENT,
    answer: (call) => {
      // Stands before the save, so a caller who is not staff is turned away with nothing written.
      if (call.user.type !== 'STAFF') throw denied()
      return assessmentToWire(call, saveAssessment(call, call.body))
    },
  },
  'POST /assessment/saveProperty': {
    access: 'ASSESSMENT_ACCESS',
    body: SAVED_PROPERTY,
    // The lone property passes through the same shape as a full save, so a value is held to the
    // same field rules on both routes.
    answer: (call) => assessmentToWire(call, saveAssessment(call, readFields(SAVED_ASSESSMENT, asRecord(call.body)))),
  },

  'POST /assessmentSection/saveProperties': {
    access: 'ASSESSMENT_ACCESS',
    body: SAVED_SECTION,
    answer: (call) => sectionToWire(saveSection(call, call.body)),
  },
  'POST /assessmentSection/saveProperty': {
    access: 'ASSESSMENT_ACCESS',
    body: SAVED_PROPERTY,
    answer: (call) => sectionToWire(saveSection(call, readFields(SAVED_SECTION, asRecord(call.body)))),
  },
  'POST /assessmentSection/clone': {
    access: 'ASSESSMENT_ACCESS',
    body: { id },
    answer: (call) => {
      const { section, ...holder } = requireSection(call, call.body.id, 'edit')
      // A card's section can't be cloned here: no cardId is passed on, so copySection would store
      // null and the copy would belong to no card.
      if (section.cardId) throw refusal(400, 'error.invalid.request')
      // The given sortSeq overrides copySection's default of the end: a section at 3 gets its copy
      // at 4.
      return readWholeSection(call.db, copySection(call, section, holder, { sortSeq: section.sortSeq + 1 }))
    },
  },
  /** `activities` are its questions as the page has them. */
  'POST /assessmentSection/delete': {
    access: 'ASSESSMENT_ACCESS',
    body: { id, activities: z.array(z.object({ id, lastUpdatedOn: loadedOn })).optional() },
    answer: (call) => {
      // Comes before the rights are asked, so repeating a delete that has already gone through
      // ends quietly with no reply body.
      if (isGone(call.db, 'assessment_section', call.body.id)) return
      const { section, entry } = requireSection(call, call.body.id, 'edit')
      const { activities: seen } = call.body
      // The lesson's card carries the id of its section, and nothing here updates the lesson, so a
      // card's section is refused.
      if (section.cardId) throw refusal(400, 'error.invalid.request')
      // Runs before anything is deleted. Without `activities` in the body the comparison is
      // skipped.
      if (seen) refuseUnseen(listQuestions(call.db, { assessmentSectionId: section.id }), seen)
      // The entry was fetched with the section above, so it is still at hand for the note once the
      // section has been deleted.
      call.db.together(() => {
        deleteSection(call.db, section)
        noteChange(call, entry)
      })
    },
  },
  'POST /assessmentSection/updateSectionOrdering': {
    access: 'ASSESSMENT_ACCESS',
    body: z.array(z.object({ id: optionalId, sortSeq: position })).max(1000),
    answer: (call) => reorderSections(call, call.body),
  },

  'POST /import/assessment': {
    access: 'ASSESSMENT_ACCESS',
    upload: { limit: LARGEST_ARCHIVE },
    body: { parentCategoryObjectId: optionalId },
    answer: (call) => {
      if (call.user.type !== 'STAFF') throw denied()
      // If findParent gives no folder, folderId stays undefined and the job is started all the
      // same.
      const input = { folderId: findParent(call, { folderId: call.body.parentCategoryObjectId })?.id }
      return call.jobs.start(importAssessment, { ownerId: call.user.id, input, file: call.file })
    },
  },
  'POST /assessment/deliver/upload': {
    access: 'ASSESSMENT_ACCESS',
    upload: { limit: LARGEST_ARCHIVE },
    answer: ({ jobs, user, file }) => {
      if (user.type !== 'STAFF') throw denied()
      return jobs.start(importAssessment, { ownerId: user.id, input: { outside: 'own' }, file })
    },
  },
  'GET /assessment/export': {
    access: 'ASSESSMENT_ACCESS',
    query: { assessmentId: id },
    answer: (call) => exportAssessment(call, call.query.assessmentId),
  },
})

function asRecord({ id, property, value }: { id: string; property: string; value: unknown }) {
  // The id comes last so that it wins over a property of that name: property "id" with value "x"
  // for id "a" still gives { id: "a" }.
  return { [property]: value, id }
}
