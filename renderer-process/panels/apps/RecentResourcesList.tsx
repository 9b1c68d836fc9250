/*
 * Renders the recent files in the order given, and adds a folder to those entries whose file name
 * occurs more than once.
 */
import type { RecentEntity } from '../../services/RecentEntitiesService.ts'
import { folderOf, ownPartOf } from '../../utils/fileName.ts'
import { RecentResourcesListItem } from './RecentResourcesListItem.tsx'

export interface RecentResourcesListProps {
  resources?: RecentEntity[]
  onResourceSelect?: (resource: RecentEntity) => unknown
}

export function RecentResourcesList({ resources = [], onResourceSelect }: RecentResourcesListProps) {
  /** Tells apart files of one name. */
  const folderIfShared = ({ fileName, filePath }: RecentEntity) => {
    // The file itself is among the matches, so one folder means the name is unique. Two files
    // named alike in different folders give two entries, and both rows get a folder. Entries
    // without a path don't count.
    const folders = resources.flatMap((other) =>
      other.fileName === fileName && other.filePath ? [folderOf(other.filePath)] : [],
    )
    return filePath && folders.length > 1 ? ownPartOf(folderOf(filePath), folders) : undefined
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
