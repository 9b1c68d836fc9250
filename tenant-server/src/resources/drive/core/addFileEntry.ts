import { ResourceConstants } from '#drive/services/ResourceConstants.ts'
import type { StoredFile } from '../../files/records.ts'
import { addEntry, type NewEntry } from './addEntry.ts'
import type { Actor, Entry } from './Entry.ts'

/**
 * Puts a file that was just stored into a folder, with a number where its name is taken; the entry's object id is the
 * file's. Store it without an owner, so that only the entry's rights open it.
 */
export function addFileEntry(actor: Actor, file: StoredFile, start: Partial<NewEntry> = {}): Entry {
  const { name = file.name, objectType = ResourceConstants.fileToObjectType(file.name) } = start
  return actor.db.together(() => {
    const entry = addEntry(actor, { ...start, bringsName: true, name, objectType, objectId: file.id })
    actor.db.run('INSERT INTO drive_file (entry_id, file_id) VALUES (?, ?)', entry.id, file.id)
    return entry
  })
}
