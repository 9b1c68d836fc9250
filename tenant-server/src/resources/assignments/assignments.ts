/*
 * Answers the requests that build an assignment and manage the resources inside it. An assignment
 * lives in two places: a drive entry, which carries name, folder and rights, and a record with
 * instructions and rubric, stored under the entry's `objectId`. A handler that writes first
 * settles the caller's right to the entry, then changes the record or the children, and ends by
 * passing the entry to `updateEntry`. Steps that belong to one change share a `together` call, and
 * `change` opens one inside that of `saveRubric`. Removing and ordering resources start from the
 * resource and find its holder through `requireMember`.
 */
import { z } from 'zod'
import { RESOURCE_TYPES } from '#assignments/assignments/services/resourceTypes.ts'
import { ASSIGNMENT_REFUSALS } from '../../../contract/assignments.ts'
import { id, line } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { denied } from '../classes/rights.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { nameFiles } from '../drive/core/files.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { linkEntry } from '../drive/core/linkEntry.ts'
import { listChildren } from '../drive/core/listChildren.ts'
import { PROPERTY_FIELDS, readProperties } from '../drive/core/properties.ts'
import { removeEntry } from '../drive/core/removeEntry.ts'
import { requireRight } from '../drive/core/rightsOf.ts'
import { describeEntry } from '../drive/core/toWire.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import { entryName, idList } from '../drive/fields.ts'
import { findFileIds } from '../files/findFileIds.ts'
import { listRunningClasses, responsesOfTeacher } from '../rubrics/records.ts'
import { joinParagraphs } from '../saves/joinChanges.ts'
import { describeRubric, leaveToTrackers, ownRubric } from './assignmentKind.ts'
import { isFollowing, listFollowingClasses } from './followAssignment.ts'
import { findAssignment, type StoredAssignment, selectTrackers, writeAssignment } from './records.ts'
import { requireOfType, requireOwnFolder } from './rights.ts'
import { resourceToWire } from './toWire.ts'

/**
 * The limit is on the length of the whole string, so any formatting inside it counts too.
 */
export const richText = z.string().max(300_000)

/** Building an assignment. Its open trackers follow each change of its entry. */
export const assignments = resource({
  'POST /assignment/create': {
    access: 'TEACHER_ASSIGNMENT_ACCESS',
    body: { ...PROPERTY_FIELDS, name: entryName, parentId: line.optional() },
    answer: (call) =>
      call.db.together(() => {
        // The caller speaks of `parentId`, the drive of `folderId`. It stays undefined if the
        // request names no folder.
        const { name, parentId: folderId } = call.body
        // The id made here ties the two halves together: the record below is written under
        // `entry.objectId`. `findAssignment(...)!` elsewhere counts on that record, so an entry
        // must not be added without it.
        const start = { objectType: 'ASSIGNMENT', objectId: call.newId(), name, folderId }
        const entry = addEntry(call, { ...start, properties: readProperties(call.body) })
        writeAssignment(call.db, { id: entry.objectId, instructions: '', rubricId: null })
        return describeEntry(call, entry)
      }),
  },
  'POST /assignment/fullyLoaded': {
    access: 'signed-in',
    body: { id },
    answer: (call) => describeEntry(call, requireOfType(call, call.body.id, 'ASSIGNMENT', 'read')),
  },
  /** What a question about editing has to name. */
  'POST /assignment/findFollowingClasses': {
    access: 'signed-in',
    body: { idList },
    answer: (call) => listFollowingClasses(call, call.body.idList),
  },
  'POST /assignment/saveInstructions': {
    access: 'TEACHER_ASSIGNMENT_ACCESS',
    body: { id, instructions: richText, loaded: richText.optional() },
    answer: (call) => {
      // Three texts meet here: `loaded`, `sent` and what is stored now. What gets written is the
      // result of `joinParagraphs`, so the stored text may end up different from the one sent.
      const entry = requireOfType(call, call.body.id, 'ASSIGNMENT', 'edit')
      const { instructions: sent, loaded } = call.body
      const { instructions: stored } = findAssignment(call.db, entry.objectId)!
      change(call, entry, { instructions: joinParagraphs({ loaded, sent, stored }) })
    },
  },
  'POST /assignment/saveRubric': {
    access: 'TEACHER_ASSIGNMENT_ACCESS',
    body: { id, rubricId: line.optional() },
    answer: (call) =>
      call.db.together(() => {
        // Without a `rubricId`, or with an empty one, the assignment loses its rubric. Otherwise
        // the id that is stored is that of the entry `ownRubric` returns, which need not be the
        // one sent.
        const entry = requireOfType(call, call.body.id, 'ASSIGNMENT', 'edit')
        const rubric = call.body.rubricId ? requireOfType(call, call.body.rubricId, 'RUBRIC', 'copy') : undefined
        const rubricId = rubric ? ownRubric(call, rubric).objectId : null
        // Has to run before `change`, which overwrites the old `rubricId` this compares with.
        // Saving the same rubric again, or none where there was none, leaves the gradings alone.
        if (rubricId !== findAssignment(call.db, entry.objectId)?.rubricId) deleteGradings(call, entry.objectId)
        change(call, entry, { rubricId })
        return describeRubric(call.db, rubricId)
      }),
  },
  'POST /assignment/addResource': {
    access: 'TEACHER_ASSIGNMENT_ACCESS',
    body: { id, assignmentId: id },
    answer: (call) =>
      call.db.together(() => {
        const entry = requireOfType(call, call.body.assignmentId, 'ASSIGNMENT', 'edit')
        // The link goes under the drive id `entry.id`, not under `objectId`. The record itself
        // stays as it is, so `updateEntry` has to be called here directly instead of through
        // `change`.
        const link = linkEntry(call, requireResource(call, call.body.id), entry.id)
        updateEntry(call, entry)
        return resourceToWire(link)
      }),
  },
  /** These two also serve a response's folder. A linked resource leaves its original in the drive. */
  'POST /assignment/removeResource': {
    access: 'signed-in',
    body: { id },
    answer: (call) =>
      call.db.together(() => {
        const { db, body } = call
        const { member, holder } = requireMember(call, body.id)
        // An entry that a response names as its lesson can't be taken out this way.
        if (db.one('SELECT 1 FROM assignment_response WHERE lesson_id = ?', member.id)) throw denied()
        // The trackers that follow the assignment drop it; any other keeps it.
        const listing = 'id IN (SELECT tracker_id FROM assignment_tracker_resource WHERE entry_id = ?)'
        // One tracker that lists the entry and doesn't follow the assignment is enough. With two
        // trackers, one following and one not, `isKept` is true and `leaveToTrackers` is tried
        // first; the entry is removed if that returns false, or if nothing keeps it.
        const isKept = selectTrackers(db, listing, member.id).some((tracker) => !isFollowing(call, tracker))
        if (!(isKept && leaveToTrackers(call, member))) removeEntry(call, member, { trusted: true })
        updateEntry(call, holder)
      }),
  },
  'POST /assignment/orderResources': {
    access: 'signed-in',
    body: { idList },
    answer: (call) =>
      call.db.together(() => {
        const { db, body } = call
        // The first id decides which folder is being ordered.
        const { holder } = requireMember(call, body.idList[0]!)
        const members = listChildren(db, holder).map((member) => member.id)
        // Checked for the whole list before anything is written, so an id from another folder
        // refuses the request with no position changed.
        if (!body.idList.every((one) => members.includes(one))) throw denied()
        // Below 0, which is the position of whatever is added to a folder later.
        for (const [index, one] of body.idList.entries())
          db.run('UPDATE drive_entry SET sort_seq = ? WHERE id = ?', index - body.idList.length, one)
        // Three ids now stand at -3, -2 and -1, in the order sent. Members the list left out keep
        // the position they had.
        updateEntry(call, holder)
      }),
  },
})

/** A drive item that the caller may copy, of a type that assignments and responses hold. */
export function requireResource(actor: Actor, id: string): Entry {
  // The right is checked before the type, so the refusal about the type reaches only callers who
  // may copy the item.
  const entry = requireRight(actor, id, 'copy')
  if (!RESOURCE_TYPES.includes(entry.objectType)) throw refusal(400, ASSIGNMENT_REFUSALS.resourceType)
  return entry
}

/**
 * Reaches no further than the responses `responsesOfTeacher` selects for this assignment and the
 * classes from `listRunningClasses`. The two values fill the placeholders of that query, so their
 * order matters.
 */
function deleteGradings(actor: Actor, assignmentId: string): void {
  const { db } = actor
  const responses = responsesOfTeacher('assignment.id')
  db.run(`DELETE FROM assignment_grading WHERE response_id IN (${responses})`, assignmentId, listRunningClasses(actor))
}

/**
 * Lays the changes over the stored record and writes it back whole: a field left out keeps its
 * value, while `rubricId: null` does replace the old one. The files are named from the merged
 * instructions, so they stay right even when only the rubric changes.
 */
function change(actor: Actor, entry: Entry, changes: Partial<StoredAssignment>): void {
  const { db } = actor
  db.together(() => {
    const assignment = { ...findAssignment(db, entry.objectId)!, ...changes }
    writeAssignment(db, assignment)
    nameFiles(actor, entry, findFileIds(assignment.instructions))
    updateEntry(actor, entry)
  })
}

/** A resource in an assignment that the caller may edit, or in the folder of their open response. */
function requireMember(actor: Actor, id: string): { member: Entry; holder: Entry } {
  // An unknown id and an entry without a parent get the same refusal.
  const member = findEntry(actor.db, id)
  const holder = member?.parentId ? findEntry(actor.db, member.parentId) : undefined
  if (!member || !holder) throw denied()
  // The right is asked of the holder. In an assignment it is the right to edit; any other folder
  // has to pass `requireOwnFolder`.
  if (holder.objectType === 'ASSIGNMENT') requireRight(actor, holder, 'edit')
  else requireOwnFolder(actor, holder.id)
  return { member, holder }
}
