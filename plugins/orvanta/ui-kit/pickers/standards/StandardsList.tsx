import { useEffect, useMemo } from 'react'
import type { StandardItem, StandardsSearchFilter } from '#foundation/records/Standard.ts'
import { StandardsService } from '#foundation/services/StandardsService.ts'
import type { FormOnChange } from '../../elements/form/fieldChange.ts'
import { ListSource } from '../../legacy/lists/ListSource.ts'
import { readOn, StandardRows } from './StandardRows.tsx'
import { toFilter } from './standardsCriteria.ts'

export interface StandardsSearchConfig extends Partial<StandardsSearchFilter> {
  searchText?: string
}

export interface StandardsListProps {
  searchConfig?: StandardsSearchConfig
  /** The ticked standards, whether or not the search finds them. */
  selectedList?: StandardItem[]
  /** Key of the ticked standards in a form around the list. */
  altKey?: string
  pageSize?: number
  wrapperCls?: string
  onSelect?: (selectedList: StandardItem[], altKey: string) => unknown
  formOnChange?: FormOnChange
}

/** The standards that match a search, each with a box to tick. */
export function StandardsList({
  searchConfig = {},
  selectedList = [],
  altKey = 'selectedStandardsList',
  pageSize = 10,
  wrapperCls,
  onSelect,
  formOnChange,
}: StandardsListProps) {
  // Owners make the criteria anew at every draw: only other content is another search.
  const search = JSON.stringify(searchConfig)
  const source = useMemo(() => createSearch(JSON.parse(search), pageSize), [search, pageSize])
  useEffect(() => {
    readOn(source)
    return () => source.clear()
  }, [source])

  const handleToggle = (standard: StandardItem) => {
    const others = selectedList.filter(({ id }) => id !== standard.id)
    const ticked = others.length < selectedList.length ? others : [...selectedList, standard]
    onSelect?.(ticked, altKey)
    formOnChange?.(ticked, altKey)
  }
  return (
    <StandardRows
      className={wrapperCls}
      source={source}
      tickedIds={selectedList.map(({ id }) => id)}
      onToggle={handleToggle}
    />
  )
}

function createSearch({ searchText, ...narrowed }: StandardsSearchConfig, pageSize: number): ListSource {
  const filter = { ...toFilter({}), ...narrowed }
  const source = new ListSource(
    ({ data }) =>
      StandardsService.getStandardsSearch(filter, { dir: 'ASC' }, { pageNumber: data.page, pageSize }, searchText),
    () => ({ keepsHeld: true, accepts: () => true }),
  )
  source.pageSize = pageSize
  return source
}
