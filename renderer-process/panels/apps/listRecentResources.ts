import { RESOURCE_TYPES } from '#common/entities/RESOURCE_TYPES.ts'
import { RecentEntitiesService, type RecentEntity } from '../../services/RecentEntitiesService.ts'

const { LESSON, ACTIVITY, ASSESSMENT } = RESOURCE_TYPES

/** The files of all kinds that were used last, newest first. */
export async function listRecentResources(): Promise<RecentEntity[]> {
  const lists = await Promise.all([LESSON, ACTIVITY, ASSESSMENT].map(RecentEntitiesService.getRecentEntities))
  return lists.flat().sort((one, other) => Date.parse(other.accessDate) - Date.parse(one.accessDate))
}
