import { ResourceConstants } from '#drive/services/ResourceConstants.ts'
import type { StoredFile } from '../../files/records.ts'
import { addEntry, type NewEntry } from './addEntry.ts'
import { findParent } from './destination.ts'
import type { Actor, Entry } from './Entry.ts'
import { freeName } from './freeName.ts'

/**
 * Puts a file that was just stored into a folder, with a number where its name is taken; the entry's object id is the
 * file's. Store it without an owner, so that only the entry's rights open it.
 */
export function addFileEntry(actor: Actor, file: StoredFile, start: Partial<NewEntry> = {}): Entry {
  const { name = file.name, objectType = ResourceConstants.fileToObjectType(file.name) } = start
  return actor.db.together(() => {
    const parent = findParent(actor, start)
    const free = parent ? freeName(actor.db, parent, name) : name
    const entry = addEntry(actor, { ...start, name: free, objectType, objectId: file.id })
    actor.db.run('INSERT INTO drive_file (entry_id, file_id) VALUES (?, ?)', entry.id, file.id)
    return entry
  })
}
