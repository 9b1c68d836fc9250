import type { Store } from './Store.ts'

type Kept =
  | 'assessment_section'
  | 'assignment_tracker'
  | 'class'
  | 'grouping'
  | 'item_comment'
  | 'note'
  | 'passage'
  | 'poll'
  | 'post'
  | 'post_comment'
  | 'saved_report'

/** Whoever deletes what another window has deleted already has what they want. */
export function isGone(db: Store, table: Kept, id: string): boolean {
  return !db.one(`SELECT 1 FROM ${table} WHERE id = ?`, id)
}
