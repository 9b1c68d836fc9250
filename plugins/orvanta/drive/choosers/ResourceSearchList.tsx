/*
 * Loads resources page by page for a search text, a sorting and a filter, and reports what the
 * user selects. These three make up a key for the list, so a change to one of them mounts it anew
 * and starts from its first page. Plain selections are kept here and passed to `onSelect`; a final
 * choice goes through `choose`, which fetches the details before it tells the owner.
 */
import { useId, useMemo, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { SimpleList, type SimpleListRow } from '#ui-kit/elements/lists/SimpleList.tsx'
import { SearchInput } from '#ui-kit/elements/SearchInput.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { ListFailure, NoResults } from '#ui-kit/elements/states/ListStates.tsx'
import { prepareItem } from '../list/prepareItem.ts'
import { ResourceRow } from '../list/ResourceRow.tsx'
import { type Sorting, SortMenu } from '../list/SortMenu.tsx'
import type { DriveEntry, DriveFilter, RawResource } from '../services/DriveResource.ts'
import type { DriveSearch, ResourceItem } from '../services/ResourceListService.ts'
import { sanitizeResource } from '../services/sanitizeResource.ts'

export interface ResourceSearchListProps {
  filter?: DriveFilter
  pageSize?: number
  showSortBy?: boolean
  showSortDirection?: boolean
  /** How the list is sorted at first: by date and newest first, unless these say otherwise. */
  sortAsc?: boolean
  sortDirection?: string
  sortByModifiedDate?: boolean
  allowMultiSelect?: boolean
  showSelectedCheckBox?: boolean
  dataLoader: (search: DriveSearch) => Promise<{ data: ResourceItem[]; totalPages?: number }>
  /**
   * Asked once per final choice, never for plain selections.
   */
  detailLoader: (request: { categoryObjectId?: string; sourceType: string }) => Promise<{ data: DriveEntry }>
  /** With `submitNow` the user has chosen for good, and the row has its `driveEntry`. */
  onSelect?: (items: ResourceItem[], submitNow?: boolean) => unknown
  onSubmit?: (items: ResourceItem[]) => unknown
  onClear?: () => unknown
  onSearchSubmit?: () => unknown
}

/** A list of resources with a search field and sorting. A double click, or Enter on the selected row, chooses for good. */
export function ResourceSearchList(props: ResourceSearchListProps) {
  const { filter = {}, pageSize = 20, showSortBy = true, showSortDirection = true, allowMultiSelect = false } = props
  const { showSelectedCheckBox, dataLoader, detailLoader, onSelect, onSubmit, onClear, onSearchSubmit } = props
  // `sortAsc` wins over `sortDirection`, which is compared without regard to case. `sortAsc:
  // false` with `sortDirection: 'asc'` therefore sorts descending, and so does leaving out both.
  const [sorting, setSorting] = useState<Sorting>({
    field: props.sortByModifiedDate === false ? 'name' : 'lastUpdatedOn',
    dir: (props.sortAsc ?? props.sortDirection?.toUpperCase() === 'ASC') ? 'asc' : 'desc',
  })
  // A new attempt begins the list again.
  const [search, setSearch] = useState({ text: '', attempt: 0 })
  const [selection, setSelection] = useState<ResourceItem[]>([])
  // Holds the key of the list that failed, not a flag. As soon as the search, sorting or filter
  // changes, the keys differ and the failure disappears without a reset.
  const [failedKey, setFailedKey] = useState<string>()
  // Kept as state and not as a ref, so that the list renders again with its scroll container once
  // the element exists.
  const [body, setBody] = useState<HTMLDivElement | null>(null)
  const inputId = useId()
  // Compares by content: a filter object built anew on each render doesn't restart the list as
  // long as it holds the same values.
  const key = JSON.stringify([search, sorting, filter])

  const searchFor = (text: string, report?: () => unknown) => {
    // The attempt goes up even for the same text, so submitting "map" twice changes the key and
    // loads again. A retry after a failure relies on this.
    setSearch({ text, attempt: search.attempt + 1 })
    // A new or cleared search drops the selection and tells the owner. A retry passes no `report`
    // and keeps it.
    if (report) setSelection([])
    report?.()
  }
  const loadPage = ({ pageNumber }: { pageNumber: number }) => {
    const order = { sortField: sorting.field, sortDirection: sorting.dir.toUpperCase() }
    // The failure is noted under the key with which this loader was made, so a late failure of an
    // earlier search isn't shown for the present one.
    return dataLoader({ ...order, pageNumber, pageSize, filter, searchString: search.text }).catch(() => {
      setFailedKey(key)
      return undefined
    })
  }
  const handleSelect = (items: ResourceItem[]) => {
    setSelection(items)
    onSelect?.(items, false)
  }
  const choose = async (item: ResourceItem) => {
    // With multiple selection a double click has no final meaning, and the owner confirms by other
    // means.
    if (allowMultiSelect) return
    try {
      const { data: driveEntry } = await detailLoader({ categoryObjectId: item.id, sourceType: 'user_drive' })
      // Both callbacks get a copy with the details, `onSelect` first, so the owner knows the
      // selection before it hears of the submission. If the details fail to load, neither is
      // called.
      onSelect?.([{ ...item, driveEntry }], true)
      onSubmit?.([{ ...item, driveEntry }])
    } catch (error) {
      showRefusal(error, lang.drive.details.errors.loadTitle)
    }
  }
  const hasFailed = failedKey === key
  return (
    <form className="resource-list" onSubmit={(event) => event.preventDefault()}>
      <div className="resource-list__header">
        <div className="resource-list__search-container ov-grow">
          <SearchInput
            id={inputId}
            alwaysSubmittable
            hideLabel
            label={lang.drive.search.label}
            placeholder={lang.resourceAttachment.resourceList.search}
            onSubmit={(text) => searchFor(text.trim(), () => onSearchSubmit?.())}
            clearAction={() => searchFor('', () => onClear?.())}
          />
        </div>
        <div className="resource-list__list-actions-container">
          <SortMenu sorting={sorting} showField={showSortBy} showDirection={showSortDirection} onChange={setSorting} />
        </div>
      </div>
      <div ref={setBody} className="resource-list__body">
        <SimpleList<ResourceItem>
          key={key}
          className="resources"
          dataLoader={loadPage}
          scrollContainer={body}
          multiselectable={allowMultiSelect}
          selectedItems={selection}
          rowRenderer={(row) => <Row {...row} hasBox={showSelectedCheckBox || allowMultiSelect} onChoose={choose} />}
          emptyRenderer={() => !hasFailed && (search.text ? <NoResults /> : <NothingYet />)}
          onSelect={handleSelect}
        />
        {hasFailed && <ListFailure onRetry={() => searchFor(search.text)} />}
      </div>
    </form>
  )
}

function NothingYet() {
  const { header } = lang.core.empty.container
  return <EmptyState wrapperCls="p-icon-folder-open" title={header} description={lang.drive.list.uploadFirst} />
}

interface RowProps extends SimpleListRow<ResourceItem> {
  hasBox: boolean
  onChoose: (item: ResourceItem) => void
}

function Row({ item, isSelected, hasBox, onClick, onChoose }: RowProps) {
  const shown = useMemo(() => {
    const raw = { ...item, thumbnailPath: 'thumbnail', thumbnailResourceId: item.thumbnailResource?.id } as RawResource
    const resource = sanitizeResource(raw)
    // Pictures keep the thumbnail; for other types it is set to null, so the row is prepared
    // without one.
    return prepareItem(resource.componentType === 'IMAGE' ? resource : { ...resource, thumbnailPath: null }, {
      hideFolderInfo: true,
    })
  }, [item])
  // Enter on an unselected row just clicks it, and a further press chooses it. Repeats are
  // ignored, or holding the key down would select and choose in one go.
  return (
    <button
      type="button"
      tabIndex={-1}
      className="list-item"
      aria-pressed={isSelected}
      onClick={onClick}
      onDoubleClick={() => onChoose(item)}
      onKeyDown={({ key, repeat }) => key === 'Enter' && isSelected && !repeat && onChoose(item)}
    >
      {hasBox && <span className="ov-resource-row__tick p-icon-check" aria-hidden />}
      <ResourceRow item={shown} showsFolder />
    </button>
  )
}
