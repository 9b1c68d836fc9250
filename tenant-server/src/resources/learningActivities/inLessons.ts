import type { Store } from '../../store/Store.ts'
import type { Reader } from '../drive/core/Entry.ts'
import { findReadableActivities } from './rights.ts'

/** Opens activities to a lesson's readers, as far as the editor reads them: naming an id must not open it. */
export function holdActivities(editor: Reader, lessonId: string, ids: Iterable<string>): void {
  for (const { objectId } of findReadableActivities(editor, ids)) {
    editor.db.run(
      'INSERT OR IGNORE INTO lesson_activity SELECT id, ? FROM learning_activity WHERE id = ?',
      lessonId,
      objectId,
    )
  }
}

/** A copy of a lesson shows the same activities. */
export function copyHeldActivities(db: Store, fromId: string, toId: string): void {
  db.run('INSERT INTO lesson_activity SELECT activity_id, ? FROM lesson_activity WHERE lesson_id = ?', toId, fromId)
}
