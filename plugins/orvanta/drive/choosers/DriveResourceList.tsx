import { type DriveSearch, ResourceListService } from '../services/ResourceListService.ts'
import { ResourceSearchList, type ResourceSearchListProps } from './ResourceSearchList.tsx'

export type DriveResourceListProps = Omit<ResourceSearchListProps, 'dataLoader' | 'detailLoader'>

const searchWholeDrive = (search: DriveSearch) =>
  ResourceListService.searchDrive({ ...search, filter: { ...search.filter, allDrive: true } })

/** The user's whole drive as one list that can be searched and sorted. */
export function DriveResourceList(props: DriveResourceListProps) {
  return (
    <ResourceSearchList {...props} dataLoader={searchWholeDrive} detailLoader={ResourceListService.fetchItemDetails} />
  )
}
