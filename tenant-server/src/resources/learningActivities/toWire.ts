/*
 * Joins a drive entry, its properties and the stored content into the one record that clients get.
 * Missing texts and picture ids go out as empty strings, and a missing theme as undefined.
 */
import type { LearningActivityRecord } from '#activities/document/LearningActivity.ts'
import type { Store } from '../../store/Store.ts'
import type { Entry } from '../drive/core/Entry.ts'
import { propertiesToWire } from '../drive/core/properties.ts'
import { findAlike } from './pictures.ts'
import { readContent } from './records.ts'

export function activityToWire(db: Store, entry: Entry): LearningActivityRecord {
  const { description, subject, gradeLevels, language, regions, learningStandardItems, tags, thumbnailResource } =
    propertiesToWire(db, entry.properties)
  const content = readContent(db, entry.objectId)
  const { activityItemDTOs, theme, ...settings } = content
  // Pictures with the same bytes go out under one id: with cells A, B and C, where C's file equals
  // A's, clients get A, B, A. Ids that the map lacks go out as they are stored.
  const alike = findAlike(db, content)
  return {
    ...{ description, subject, gradeLevels, language, regions, learningStandardItems, tags, thumbnailResource },
    ...settings,
    id: entry.objectId,
    name: entry.name,
    objectType: entry.objectType,
    theme: theme ?? undefined,
    activityItemDTOs: activityItemDTOs.map(({ text, resourceId, ...place }) => ({
      learningActivityId: entry.objectId,
      ...place,
      text: text ?? '',
      resourceId: alike.get(resourceId ?? '') ?? resourceId ?? '',
    })),
    categoryObjectId: entry.id,
    learningActivityCreatedOn: entry.createdAt,
    lastModifiedOn: entry.updatedAt,
  }
}
