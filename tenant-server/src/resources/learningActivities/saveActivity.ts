/*
 * Stores an activity that a builder sends, as a new drive entry or over an existing one. Both ways
 * end in the same step, which passes the pictures to the drive before the content is written
 * beside the entry.
 */
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { refusal } from '../../http/refusal.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import type { Destination } from '../drive/core/destination.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { nameFiles } from '../drive/core/files.ts'
import { readProperties } from '../drive/core/properties.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import { listPictures } from './pictures.ts'
import { OBJECT_TYPE, writeContent } from './records.ts'
import { requireActivity } from './rights.ts'
import type { SentActivity } from './shapes.ts'

export function createActivity(
  actor: Actor,
  sent: SentActivity,
  destination: Destination = {},
  objectId = actor.newId(),
): Entry {
  // Spread last below, so that a destination cannot override the type, id or name.
  const start = { objectType: OBJECT_TYPE, objectId, name: sent.name, properties: readProperties(sent) }
  return actor.db.together(() => store(actor, addEntry(actor, { ...destination, ...start }), sent))
}

export function saveActivity(actor: Actor, id: string, sent: SentActivity): Entry {
  const entry = requireActivity(actor, id, 'edit')
  const { name, lastUpdatedOn } = sent
  const changes = { name, properties: readProperties(sent), lastUpdatedOn }
  return actor.db.together(() => store(actor, updateEntry(actor, entry, changes), sent))
}

function store(actor: Actor, entry: Entry, sent: SentActivity): Entry {
  // The ids come from items, background and metadata alike, each once. A single refused one throws
  // inside together, after the entry was added or updated but before the content is written.
  const refused = nameFiles(actor, entry, listPictures(sent))
  if (refused.length > 0) throw refusal(403, MESSAGE_KEYS.accessDenied)
  writeContent(actor.db, entry.objectId, sent)
  return entry
}
