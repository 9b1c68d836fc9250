import type { RecentEntity } from '../../services/RecentEntitiesService.ts'
import { RecentResourcesListItem } from './RecentResourcesListItem.tsx'

export interface RecentResourcesListProps {
  resources?: RecentEntity[]
  onResourceSelect?: (resource: RecentEntity) => unknown
}

export function RecentResourcesList({ resources = [], onResourceSelect }: RecentResourcesListProps) {
  return (
    <ul className="recent-resources">
      {resources.map((resource) => (
        <li key={resource.filePath}>
          <RecentResourcesListItem resource={resource} onClick={onResourceSelect} />
        </li>
      ))}
    </ul>
  )
}
