import type { Actor } from '../drive/core/Entry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { removeEntry } from '../drive/core/removeEntry.ts'
import { listDeliveryTokens, listTrackerResources, selectResponses, selectTrackers, type Tracker } from './records.ts'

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
