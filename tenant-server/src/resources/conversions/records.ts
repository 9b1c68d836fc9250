import { isOfKind } from '#drive/services/componentTypes.ts'
import type { Store } from '../../store/Store.ts'
import type { Entry } from '../drive/core/Entry.ts'
import { findFile, type StoredFile } from '../files/records.ts'
import { type Format, formatOf } from './formats.ts'

/** The pages of a document, with the size of its first. */
export interface Pages {
  count: number
  width: number
  height: number
}

/** Nothing while nobody has counted them. */
export function findPages(db: Store, file: StoredFile): Pages | undefined {
  const sql = 'SELECT count, width, height FROM document_pages WHERE hash = ? AND format = ?'
  return db.one<Pages>(sql, file.hash, formatOf(file) ?? '')
}

export function savePages(db: Store, { hash }: StoredFile, format: Format, { count, width, height }: Pages): void {
  db.run('INSERT OR REPLACE INTO document_pages VALUES (?, ?, ?, ?, ?)', hash, format, count, width, height)
}

/** What the entry of a document tells of its pages. */
export function pagesToWire(db: Store, { objectType, objectId }: Entry) {
  const file = isOfKind(objectType, 'DOCUMENT', 'EXCEL', 'FLIPCHART') ? findFile(db, objectId) : undefined
  return file && { convertedPages: findPages(db, file)?.count ?? 0 }
}
