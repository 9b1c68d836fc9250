/*
 * Keeps the content of activities in their table, one row to an activity, apart from the name and
 * properties that belong to its drive entry. The items are a single JSON text in that row, parsed
 * on reading and replaced as a whole on writing. An id without a row reads as an empty matching
 * game, not as an error.
 */
import type { Store } from '../../store/Store.ts'
import type { Content } from './shapes.ts'

export const OBJECT_TYPE = 'LEARNINGACTIVITY'

export const EMPTY_CONTENT: Content = { activityType: 'MATCHING', activityItemDTOs: [] }

/** It asks for no right. */
export function readContent(db: Store, id: string): Content {
  const row = db.one<Omit<Content, 'activityItemDTOs'> & { items: string }>(
    `SELECT type AS activityType, theme, metadata, background_id AS backgroundResourceId, items
     FROM learning_activity WHERE id = ?`,
    id,
  )
  if (!row) return EMPTY_CONTENT
  const { items, ...settings } = row
  return { ...settings, activityItemDTOs: JSON.parse(items) }
}

export const readGameType = (db: Store, id: string) =>
  db.one<Pick<Content, 'activityType'>>('SELECT type AS activityType FROM learning_activity WHERE id = ?', id)

/** Of the activities among these entries, whose ids are a JSON list. */
export function countActivityBytes(db: Store, entryIds: string): number {
  // With total the result is 0 when nothing matches, where sum would give null. An activity whose
  // items or metadata are null adds nothing.
  const sql = `SELECT total(octet_length(items) + octet_length(metadata))
    FROM drive_entry JOIN learning_activity ON learning_activity.id = object_id
    WHERE drive_entry.id IN (SELECT value FROM json_each(?))`
  return db.value<number>(sql, entryIds)!
}

export function writeContent(db: Store, id: string, content: Content): void {
  const { activityType, theme, metadata, backgroundResourceId, activityItemDTOs } = content
  // Stored items have a text and a picture id even where none was sent, as empty strings.
  const items = activityItemDTOs.map((item) => ({ ...item, text: item.text ?? '', resourceId: item.resourceId ?? '' }))
  db.run(
    `INSERT INTO learning_activity (id, type, theme, metadata, background_id, items) VALUES (?, ?, ?, ?, ?, ?)
     ON CONFLICT DO UPDATE SET type = excluded.type, theme = excluded.theme, metadata = excluded.metadata,
       background_id = excluded.background_id, items = excluded.items`,
    ...[id, activityType, theme || 'BLUE', metadata ?? '{}', backgroundResourceId || null, JSON.stringify(items)],
  )
}
