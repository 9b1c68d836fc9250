import { findFileIds } from '../archives/fileAddresses.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import { nameFiles } from '../drive/core/files.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'

/** Moves the entry's date, and lets its readers load the pictures of what was stored. */
export function noteChange(reader: Reader, entry: Entry, stored?: unknown): void {
  updateEntry(reader, entry)
  const fileIds = findFileIds(stored)
  if (fileIds.size > 0) nameFiles(reader, entry, fileIds, { keep: true })
}
