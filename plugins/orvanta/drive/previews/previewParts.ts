import type { ComponentType } from 'react'

type Load<Props> = () => Promise<{ default: ComponentType<Props> }>

const loadThumbnails = () => import('#activities/player/LearningActivityThumbnail.tsx')

/** What previews show of later areas, each fetched when it is first needed. */
export const previewParts: {
  /** Decodes a stored activity and draws its thumbnail. */
  activityThumbnail: Load<{ activity: object }>
  /** The same for a product, of which only the listed fields and the `backgroundUrl` are known. */
  productActivityThumbnail: Load<{ data: object }>
  /** Prepares a stored rubric and draws it as a table. */
  rubricTable: Load<{ rubric: object; visibleViews: ('teacher' | 'student')[]; editable: false }>
} = {
  activityThumbnail: async () => ({ default: (await loadThumbnails()).StoredActivityThumbnail }),
  productActivityThumbnail: async () => ({ default: (await loadThumbnails()).LearningActivityThumbnail }),
  rubricTable: () => import('#assignments/rubrics/table/RubricTable.tsx'),
}
