import { DriveResourceList, type DriveResourceListProps } from '#drive/choosers/DriveResourceList.tsx'
import type { ResourceItem } from '#drive/services/ResourceListService.ts'
import { IMPORT_SOURCE_TYPES } from '../model/Constants.ts'

export interface ImportResourceListProps extends Pick<DriveResourceListProps, 'filter'> {
  onResourceDidSelect: (resource?: ResourceItem) => unknown
  onSearchDidClear: () => unknown
}

const SOURCES = {
  allDrive: true,
  objectTypes: Object.values(IMPORT_SOURCE_TYPES),
  includeLBA: true,
  includeNonLbaLesson: false,
  excludeProtected: false,
}

/** Everything in the teacher's drive that holds questions. */
export function ImportResourceList({
  filter = SOURCES,
  onResourceDidSelect,
  onSearchDidClear,
}: ImportResourceListProps) {
  return (
    <div className="ab-import-assessments-list-container">
      <DriveResourceList
        filter={filter}
        sortAsc
        showSortBy={false}
        sortByModifiedDate={false}
        onSelect={([resource]) => onResourceDidSelect(resource)}
        onClear={onSearchDidClear}
      />
    </div>
  )
}
