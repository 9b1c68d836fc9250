import { type DriveSearch, ResourceListService } from '../services/ResourceListService.ts'
import { ResourceSearchList, type ResourceSearchListProps } from './ResourceSearchList.tsx'

export interface DriveResourceListProps extends Omit<ResourceSearchListProps, 'dataLoader' | 'detailLoader'> {
  /** By default the user's own drive. Give each source a list of its own, by its key. */
  sourceType?: string
}

/** A whole source as one list that can be searched and sorted. */
export function DriveResourceList({ sourceType, ...props }: DriveResourceListProps) {
  const load = (search: DriveSearch) =>
    ResourceListService.searchDrive({ ...search, sourceType, filter: { ...search.filter, allDrive: true } })
  return <ResourceSearchList {...props} dataLoader={load} detailLoader={ResourceListService.fetchItemDetails} />
}
