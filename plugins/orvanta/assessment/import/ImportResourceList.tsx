/*
 * Shows the places that a teacher can import from, and the resources of the one she has picked.
 * The place's source type is the state that ties the two together: the dropdown sets it and the
 * list is drawn from it. A picked resource isn't kept here but goes straight to the parent, which
 * also hears when its search no longer applies.
 */
import { useEffect, useState } from 'react'
import { DriveResourceList, type DriveResourceListProps } from '#drive/choosers/DriveResourceList.tsx'
import { loadSources, type Source } from '#drive/search/sources.ts'
import type { ResourceItem } from '#drive/services/ResourceListService.ts'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { IMPORT_SOURCE_TYPES } from '../model/Constants.ts'

export interface ImportResourceListProps extends Pick<DriveResourceListProps, 'filter'> {
  /**
   * Gets undefined when the list reports an empty selection, since just its first item is passed
   * on.
   */
  onResourceDidSelect: (resource?: ResourceItem) => unknown
  onSearchDidClear: () => unknown
}

const { USER_DRIVE, MICRO_COMMUNITY, USER_COMMUNITY } = SOURCE_TYPES
/**
 * Made once for the module, so the default filter is the same object on every render.
 */
const HOLDERS = {
  allDrive: true,
  objectTypes: Object.values(IMPORT_SOURCE_TYPES),
  includeLBA: true,
  includeNonLbaLesson: false,
  excludeProtected: false,
}

/** Everything that holds questions in the teacher's drive, or in another place that she can read. */
export function ImportResourceList({
  filter = HOLDERS,
  onResourceDidSelect,
  onSearchDidClear,
}: ImportResourceListProps) {
  const [places, setPlaces] = useState<Source[]>([])
  const [sourceType, setSourceType] = useState<string>(USER_DRIVE)
  useEffect(() => {
    // A failure is logged and nothing more: `places` stays empty, the dropdown stays hidden, and
    // the list goes on showing USER_DRIVE.
    loadSources([USER_DRIVE, MICRO_COMMUNITY, USER_COMMUNITY], false).then(setPlaces, (error) =>
      ErrorLog.warn('ImportResourceList -> loadSources', error),
    )
  }, [])
  // The key on the list makes React mount a new one when the place changes, so nothing that the
  // old list held in its state is carried over. With a single place there is nothing to choose,
  // and no dropdown.
  return (
    <div className="ab-import-assessments-list-container">
      {places.length > 1 && (
        <DropdownList
          aria-label={lang.drive.advancedSearch.providerLbl}
          data={places}
          valueField="id"
          textField="text"
          value={places.find((place) => place.sourceType === sourceType)}
          onChange={(place) => {
            setSourceType((place as Source).sourceType)
            onSearchDidClear()
          }}
        />
      )}
      <DriveResourceList
        key={sourceType}
        sourceType={sourceType}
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
