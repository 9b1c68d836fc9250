import type { RecentEntity } from '../../services/RecentEntitiesService.ts'
import { folderOf } from '../../utils/fileName.ts'
import { RecentResourcesListItem } from './RecentResourcesListItem.tsx'

export interface RecentResourcesListProps {
  resources?: RecentEntity[]
  onResourceSelect?: (resource: RecentEntity) => unknown
}

export function RecentResourcesList({ resources = [], onResourceSelect }: RecentResourcesListProps) {
  /** Tells apart files of one name. */
  const folderIfShared = ({ fileName, filePath }: RecentEntity) => {
    const isShared = resources.filter((other) => other.fileName === fileName).length > 1
    return isShared && filePath ? folderOf(filePath) : undefined
  }
  return (
    <ul className="recent-resources">
      {resources.map((resource) => (
        <li key={resource.crashedEntity?.containerFolder ?? resource.filePath}>
          <RecentResourcesListItem resource={resource} folder={folderIfShared(resource)} onClick={onResourceSelect} />
        </li>
      ))}
    </ul>
  )
}
