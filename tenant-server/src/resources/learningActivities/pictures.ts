import type { Content } from './shapes.ts'

const PICTURE_FIELDS = ['image', 'customBackground', 'backgroundResourceId']

/** A copy with each picture's id changed: in the items, behind the game, and however deep in the metadata. */
export function changePictures<Activity extends Content>(activity: Activity, change: (id: string) => string): Activity {
  const changed = <Value>(id: Value) => (id && typeof id === 'string' ? change(id) : id)
  const metadata = JSON.parse(activity.metadata ?? '{}', (field, value) =>
    PICTURE_FIELDS.includes(field) ? changed(value) : value,
  )
  return {
    ...activity,
    activityItemDTOs: activity.activityItemDTOs.map((item) => ({ ...item, resourceId: changed(item.resourceId) })),
    backgroundResourceId: changed(activity.backgroundResourceId),
    metadata: JSON.stringify(metadata),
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
