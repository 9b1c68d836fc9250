/*
 * Answers the calls that list, load, save and delete passages. Each asks for the right first,
 * through the passage or through its holder, and gets the holder's entry along with it. Changes
 * are made in one transaction with the note of the change on that entry, so neither is stored
 * without the other.
 */
import type { Passage } from '#assessment/model/Question.ts'
import { id, loadedOn } from '../../http/fields.ts'
import { recordIdFor } from '../../http/recordIdFor.ts'
import { resource } from '../../http/resource.ts'
import { isGone } from '../../store/isGone.ts'
import { noteSave, refuseUnseen } from '../saves/lastSaves.ts'
import { noteChange } from './noteChange.ts'
import { findPassage, listPassages, writePassage } from './passageRecords.ts'
import { cleanText } from './readQuestion.ts'
import { denied, type Holder, requireHolder, requirePassage } from './rights.ts'
import { optionalId, SAVED_PASSAGE } from './shapes.ts'

const HOLDER = { assessmentId: optionalId, activityBankId: optionalId }

export const passages = resource({
  'GET /passage': {
    access: 'staff',
    query: HOLDER,
    answer: (call) => listPassages(call.db, requireHolder(call, call.query, 'answers')),
  },
  'GET /passage/:id': {
    access: 'staff',
    answer: (call) => requirePassage(call, call.params.id, 'answers').passage,
  },
  'POST /passage/save': {
    access: 'staff',
    body: { ...HOLDER, ...SAVED_PASSAGE.shape, id: optionalId, draftId: optionalId, lastUpdatedOn: loadedOn },
    answer: (call) => {
      const { db, body } = call
      // With an id, the holder is the one that the stored passage has, and the ids of an
      // assessment or bank in the body are ignored. They count only for a new passage.
      const holder: Holder & { passage?: Passage } = body.id
        ? requirePassage(call, body.id, 'edit')
        : requireHolder(call, body, 'edit')
      if (holder.passage?.isProtected) throw denied()
      const { assessmentId, activityBankId, entry } = holder
      const passage = { assessmentId, activityBankId, title: body.title, passageText: cleanText(body.passageText) }
      return db.together(() => {
        const id = body.id || recordIdFor(call, body.draftId, entry.id)
        // Found only if a save without an id leads to a passage that exists already, as when a
        // page repeats its first save with the same draft. For a save with an id it stays
        // undefined.
        const made = body.id ? undefined : findPassage(db, id)
        // Its page was closed before it heard of that. What was written on since, perhaps in another window, isn't undone.
        if (made?.title === passage.title && made.passageText === passage.passageText) return made
        // The page that repeats a first save has no date for the passage yet, so 0 is passed
        // instead, which is also the date of a passage without a save.
        noteSave(call, id, made ? 0 : body.lastUpdatedOn)
        noteChange(call, entry, passage)
        return writePassage(db, { ...passage, id })
      })
    },
  },
  'POST /passage/delete': {
    access: 'staff',
    body: { passageId: id, lastUpdatedOn: loadedOn },
    answer: (call) => {
      // Deleting twice succeeds quietly. This has to come before `requirePassage`, which needs the
      // passage to exist.
      if (isGone(call.db, 'passage', call.body.passageId)) return
      const { passage, entry } = requirePassage(call, call.body.passageId, 'edit')
      // The body calls the id `passageId`, so it is passed on as `id` beside the date that the
      // page has. This is checked before anything is deleted.
      refuseUnseen([passage], [{ ...call.body, id: passage.id }])
      call.db.together(() => {
        call.db.run('DELETE FROM passage WHERE id = ?', passage.id)
        noteChange(call, entry)
      })
    },
  },
})
