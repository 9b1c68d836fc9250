import { inSlices } from '../../store/inSlices.ts'
import { type Actor, type Entry, isContainer } from '../drive/core/Entry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { removeEntry } from '../drive/core/removeEntry.ts'
import { selectEntries } from '../drive/core/rows.ts'
import { subtreeOf } from '../drive/core/tree.ts'
import { listDeliveryTokens, listTrackerResources, selectResponses, selectTrackers, type Tracker } from './records.ts'

/** Before a tracker, or all of a class, goes: a class's year of homework takes long to delete. */
export async function deleteHomework(actor: Actor, by: 'id' | 'class_id', id: string): Promise<void> {
  const { db } = actor
  const folders = `SELECT folder_id FROM assignment_response JOIN assignment_tracker tracker ON tracker.id = tracker_id
    WHERE tracker.${by} = ?`
  // The plus keeps SQLite from looking through the homework of all classes.
  const nobodys = 'entry.root_id = entry.id AND +entry.owner_id IS NULL AND entry.deleted = 0'
  const works: Entry[] = []
  await inSlices(db, selectEntries(db, `entry.id IN (${folders}) AND ${nobodys}`, id), (folder) => {
    for (const entry of subtreeOf(db, folder)) if (!isContainer(entry)) works.push(entry)
  })
  await inSlices(db, works, (work) => removeEntry(actor, work, { trusted: true }))
}

/** With its responses, their folders, its assessments' deliveries and the resources that only it still held. */
export function deleteTracker(actor: Actor, tracker: Tracker): void {
  const { db } = actor
  db.together(() => {
    const folderIds = selectResponses(db, 'tracker_id = ?', tracker.id).flatMap(({ folderId }) => folderId ?? [])
    const resourceIds = listTrackerResources(db, tracker.id).map(({ id }) => id)
    for (const token of listDeliveryTokens(db, tracker.id)) db.run('DELETE FROM delivery WHERE token = ?', token)
    db.run('DELETE FROM assignment_tracker WHERE id = ?', tracker.id)
    for (const id of [...folderIds, ...resourceIds]) {
      const entry = findEntry(db, id)
      const isListed = db.one('SELECT 1 FROM assignment_tracker_resource WHERE entry_id = ?', id)
      if (entry?.rootId === id && entry.ownerId === null && !isListed) removeEntry(actor, entry, { trusted: true })
    }
  })
}

export function deleteTrackersOfClass(actor: Actor, classId: string): void {
  for (const tracker of selectTrackers(actor.db, 'class_id = ?', classId)) deleteTracker(actor, tracker)
}
