const loadThumbnails = () => import('#activities/player/LearningActivityThumbnail.tsx')

/** What previews show of later areas, each fetched when it is first needed. */
export const previewParts = {
  /** Decodes a stored activity and draws its thumbnail. */
  activityThumbnail: async () => ({ default: (await loadThumbnails()).StoredActivityThumbnail }),
  /** The same for a product, of which only the listed fields and the `backgroundUrl` are known. */
  productActivityThumbnail: async () => ({ default: (await loadThumbnails()).LearningActivityThumbnail }),
  /** Prepares a stored rubric and draws it as a table. */
  rubricTable: () => import('#assignments/rubrics/table/RubricTable.tsx'),
}
