import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import type { Store } from '../../store/Store.ts'
import type { Grant } from '../drive/core/Rights.ts'

export const START_PAGE = 'index.html'

/** The kind of variant under which one of a widget's files is kept. */
export const partOf = (path: string): string => `WIDGET ${path}`

/** Everybody at the school may put a widget on a card. */
export const offeredAsWidget: Grant = ({ db, user }, entry) =>
  entry.objectType === 'WIDGET' && !!user && !!db.one('SELECT 1 FROM widget WHERE entry_id = ?', entry.id) && {}

/** The source that lists the school's widgets, if it has any. */
export function widgetProviders(db: Store) {
  // A plain join would look for them through the whole drive.
  const hasAny = db.one('SELECT 1 FROM widget CROSS JOIN drive_entry ON id = entry_id WHERE deleted = 0')
  return hasAny ? [{ id: SOURCE_TYPES.WIDGETS, name: 'drive.search.widgetsLbl', sourceType: SOURCE_TYPES.WIDGETS }] : []
}
