/*
 * Answers the calls that load, save, copy, delete and order questions. Each handler here either
 * asks for the right itself or hands the call to a function for that work, such as `saveQuestion`.
 * Copying from elsewhere takes three steps: find the place that the copies go to, get the
 * originals that the user may see with their answers, then adapt each to that place and insert
 * them together.
 */
import { z } from 'zod'
import { id, line, loadedOn } from '../../http/fields.ts'
import { languageOf } from '../../http/languageOf.ts'
import { resource } from '../../http/resource.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { refuseUnseen } from '../saves/lastSaves.ts'
import { copyQuestions, listAllQuestions, takeQuestion } from './copyQuestions.ts'
import { drawQuestions } from './drawQuestions.ts'
import { noteChange } from './noteChange.ts'
import { deleteQuestion, findQuestion } from './questionRecords.ts'
import { reorderQuestions } from './reorder.ts'
import { type Holder, requireAssessment, requireBank, requirePlace, requireQuestion } from './rights.ts'
import { pasteProperties, saveQuestion } from './saveQuestion.ts'
import { optionalId, position, SAVED_QUESTION, TARGET } from './shapes.ts'

/**
 * One bound for lists of ids, for a new order and for the number of questions drawn, so none of
 * these calls can ask for unlimited work.
 */
const MOST_AT_ONCE = 2000
const ids = z.array(id).max(MOST_AT_ONCE)
const SOURCE = { sourceId: id, sourceType: line.optional() }

/** Which permission a call needs depends on whether an assessment or a bank holds the question. */
export const questions = resource({
  'POST /activity/fullyLoaded': {
    access: 'staff',
    body: { id },
    answer: (call) => requireQuestion(call, call.body.id, 'answers').question,
  },
  'POST /activity/save': {
    access: 'staff',
    limit: 4 * 1024 * 1024,
    body: SAVED_QUESTION,
    answer: (call) => saveQuestion(call, call.body, languageOf(call.headers)),
  },
  'POST /activity/clone': {
    access: 'staff',
    body: { id },
    answer: (call) => {
      // What remains besides the question is its holder, which serves as the place for the copy.
      const { question, ...place } = requireQuestion(call, call.body.id, 'edit')
      // The copy goes right behind its original: for a question at place 3 it is inserted at 4.
      return copyQuestions(call, [question], place, { at: (question.sortSeq ?? 0) + 1 })[0]
    },
  },
  /** `lastUpdatedOn` is that of the question as the page has it. */
  'POST /activity/delete': {
    access: 'staff',
    body: { id, lastUpdatedOn: loadedOn },
    // Refused also when it is gone already: by that its page finds out whether the whole bank is, and brings it back.
    answer: (call) => {
      const { question, entry } = requireQuestion(call, call.body.id, 'edit')
      // Refuses if the page's date shows that it hasn't seen the latest state, before the
      // transaction begins.
      refuseUnseen([question], [call.body])
      // The deletion, the closing of the gap that it leaves and the entry's new date are stored
      // together or not at all.
      call.db.together(() => {
        deleteQuestion(call.db, question)
        noteChange(call, entry)
      })
    },
  },
  'POST /activity/updateActivityOrdering': {
    access: 'staff',
    body: z
      .array(z.object({ id: optionalId, sortSeq: position, assessmentSectionId: optionalId, levelId: optionalId }))
      .max(MOST_AT_ONCE),
    answer: (call) => reorderQuestions(call, call.body),
  },
  'POST /activity/pasteQuestionProperties': {
    access: 'staff',
    body: { originalId: id, updateIds: ids },
    answer: (call) => pasteProperties(call, call.body.originalId, call.body.updateIds),
  },
  'POST /activity/findBySource': {
    access: 'staff',
    body: SOURCE,
    answer: (call) => listAllQuestions(call, requireSource(call, call.body)),
  },
  'POST /activity/cloneAndSave': {
    access: 'staff',
    body: { ...TARGET, activityIds: ids },
    answer: (call) => {
      const place = requirePlace(call, call.body)
      const { activityIds } = call.body
      // One that has been deleted since it was chosen doesn't keep the others from being taken.
      const kept = activityIds.filter((id) => findQuestion(call.db, id))
      // If all of them are gone, the ids are used as they came, so that `requireQuestion` refuses
      // the call instead of answering with an empty list.
      const chosen = kept.length > 0 ? kept : activityIds
      // The right is checked for each question before any is taken, so one that the user may not
      // see stops the whole call before a copy is made.
      const originals = chosen.map((id) => requireQuestion(call, id, 'answers').question)
      const taken = originals.map((one) => takeQuestion(call, one, place))
      return { activities: copyQuestions(call, taken, place) }
    },
  },
  'POST /activity/importRandomByCriteria': {
    access: 'staff',
    body: { ...TARGET, ...SOURCE, count: z.number().int().min(1).max(MOST_AT_ONCE) },
    answer: (call) => {
      // The place is asked for first, so nothing is drawn for a user who may not add questions
      // there.
      const place = requirePlace(call, call.body)
      // `count` is what was asked for; everything after this works on the list that was drawn,
      // whatever its length.
      const drawn = drawQuestions(call, requireSource(call, call.body), place, call.body.count)
      const taken = drawn.map((one) => takeQuestion(call, one, place))
      return { activities: copyQuestions(call, taken, place) }
    },
  },
})

/** A lesson stands for its assessment. */
function requireSource(actor: Actor, { sourceId, sourceType }: { sourceId: string; sourceType?: string }): Holder {
  // Upper and lower case don't matter. A missing or different type counts as an assessment.
  const isBank = sourceType?.toUpperCase() === 'ACTIVITYBANK'
  // Both ways ask for the right to see answers, since the questions are copied with them.
  return (isBank ? requireBank : requireAssessment)(actor, sourceId, 'answers')
}
