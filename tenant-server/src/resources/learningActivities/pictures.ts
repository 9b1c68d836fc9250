import type { Store } from '../../store/Store.ts'
import type { Content } from './shapes.ts'

/** A picture's field in JSON, and its value. To take the JSON apart for them would cost a hundred times as much. */
const PICTURE = /("(?<=[{,]\s*")(?:image|customBackground|backgroundResourceId)"\s*:\s*)("(?:[^"\\]+|\\.)+")/g

/** A copy with each picture's id changed: in the items, behind the game, and however deep in the metadata. */
export function changePictures<Activity extends Content>(activity: Activity, change: (id: string) => string): Activity {
  const changed = <Value>(id: Value) => (id && typeof id === 'string' ? change(id) : id)
  const metadata = (activity.metadata ?? '{}').replace(
    PICTURE,
    (_, field, id) => field + JSON.stringify(change(JSON.parse(id))),
  )
  return {
    ...activity,
    activityItemDTOs: activity.activityItemDTOs.map((item) => ({ ...item, resourceId: changed(item.resourceId) })),
    backgroundResourceId: changed(activity.backgroundResourceId),
    metadata,
  }
}

export function listPictures(activity: Content): Set<string> {
  const ids = new Set<string>()
  changePictures(activity, (id) => {
    ids.add(id)
    return id
  })
  return ids
}

/**
 * For each picture of the cells, the one by which it is told: that of the first cell with the same bytes, as games know by it
 * which tiles may stand in for each other. A memory game would refuse to begin with a repeated card, so its own stay apart.
 */
export function findAlike(db: Store, { activityType, activityItemDTOs }: Content): Map<string, string> {
  const ids = activityItemDTOs.flatMap(({ resourceId }) => resourceId || [])
  if (activityType === 'PELMANISM' || ids.length < 2) return new Map()
  const sql = 'SELECT id, hash FROM resource_file WHERE id IN (SELECT value FROM json_each(?))'
  const files = db.all<{ id: string; hash: string }>(sql, JSON.stringify(ids))
  const hashes = new Map(files.map(({ id, hash }) => [id, hash]))
  const firsts = new Map(ids.toReversed().map((id) => [hashes.get(id), id]))
  return new Map(files.map(({ id, hash }) => [id, firsts.get(hash)!]))
}
