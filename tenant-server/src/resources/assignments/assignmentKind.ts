/*
 * Tells the drive how to describe, copy, follow and delete an assignment, whose drive entry and
 * whose record of instructions and rubric are separate and joined by the objectId. A change or a
 * coming removal is passed to followAll, so that running deliveries keep up with their assignment.
 * The functions after the kind settle what happens to a rubric or a resource that others use too.
 */
import { maxPoints } from '#assignments/rubrics/model/rubricPoints.ts'
import type { AttachedRubric } from '../../../contract/assignments.ts'
import type { Store } from '../../store/Store.ts'
import { copyEntry, copyUsed } from '../drive/core/copyEntry.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import type { Kind } from '../drive/core/Kind.ts'
import { listChildren } from '../drive/core/listChildren.ts'
import { leaveToOthers } from '../drive/core/restoreEntry.ts'
import { holds } from '../drive/core/rightsOf.ts'
import { findRubric } from '../rubrics/records.ts'
import { followAll } from './followAssignment.ts'
import { findAssignment, writeAssignment } from './records.ts'
import { resourceToWire } from './toWire.ts'

export const assignmentKind: Kind = {
  // An entry without a record reads as empty instructions and no rubric.
  describe({ db }, entry) {
    const { instructions = '', rubricId = null } = findAssignment(db, entry.objectId) ?? {}
    return {
      instructions,
      rubric: describeRubric(db, rubricId),
      resources: listChildren(db, entry).map(resourceToWire),
    }
  },
  copy(actor, original, copy, _, made) {
    const { instructions = '', rubricId = null } = findAssignment(actor.db, original.objectId) ?? {}
    // If the rubric's entry can't be found, the copy gets no rubric instead of an id that leads
    // nowhere.
    const rubric = rubricId ? findEntry(actor.db, rubricId) : undefined
    const terms = { outside: 'own', protect: copy.protected, fromProduct: copy.fromProduct ?? undefined, made } as const
    writeAssignment(actor.db, {
      id: copy.objectId,
      instructions,
      rubricId: rubric ? copyUsed(actor, rubric, terms) : null,
    })
  },
  didChange: (reader, { objectId }) => followAll(reader, objectId),
  // This has to run while the record exists, as `remove` deletes the row with the instructions and
  // the rubric.
  willRemove: (actor, { objectId }) => followAll(actor, objectId),
  rows: ({ objectId }) => [['assignment', 'id = ?', objectId]],
  uses: ({ db }, { objectId }) => findAssignment(db, objectId)?.rubricId,
  remove: ({ db }, { objectId }) => void db.run('DELETE FROM assignment WHERE id = ?', objectId),
  createEmpty: ({ db }, { objectId }) => writeAssignment(db, { id: objectId, instructions: '', rubricId: null }),
}

/** Somebody else's rubric could be changed or deleted under an assignment, and its gradings with it: it gets a copy. */
export function ownRubric(actor: Actor, rubric: Entry): Entry {
  return holds(actor, rubric) ? rubric : copyEntry(actor, rubric, { outside: 'own' })
}

/**
 * The answer is null for no rubric and also for one without a drive entry. The maximum is worked
 * out from the rubric at each call.
 */
export function describeRubric(db: Store, rubricId: string | null): AttachedRubric | null {
  const rubric = findRubric(db, rubricId)
  const entry = rubric && findEntry(db, rubric.id)
  if (!entry) return null
  const facts = { maxPoints: maxPoints(rubric), lastModifiedOn: entry.updatedAt, protectedObject: entry.protected }
  return { ...resourceToWire(entry), ...facts }
}

/** Before a resource goes from the drive: the classes that have got it keep it. Tells whether any has. */
export function leaveToTrackers(actor: Actor, entry: Entry): boolean {
  // Without a row for this entry nothing is changed, and the answer is false.
  const isListed = !!actor.db.one('SELECT 1 FROM assignment_tracker_resource WHERE entry_id = ?', entry.id)
  if (isListed) leaveToOthers(actor, entry)
  return isListed
}
