/*
 * Lists the chosen filters as removable tags, followed by a button that clears them. The choices
 * hold only ids, so each id is looked up among the options of its filter type to find a name to
 * show. Nothing is kept here: a click reports the id and type to the owner, and the list changes
 * when new props come.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import type { FilterLists, FilterOption } from './createFilterLists.ts'
import { FILTER_TYPE, type FilterType } from './FILTER_TYPE.ts'
import type { Choices } from './filterRecord.ts'

interface FilterTagsListProps {
  tagsToShow: Partial<Choices>
  allPossibleTags: Partial<FilterLists>
  /**
   * The second argument is the literal false, as a tag can only take a choice away.
   */
  onTagDidClick: (tag: Pick<FilterOption, 'id' | 'filterType'>, isChecked: false) => unknown
  onFilterReset: () => unknown
}

/** The chosen filters, each to be taken off, and last the way to clear them all. */
export function FilterTagsList({ tagsToShow, allPossibleTags, onTagDidClick, onFilterReset }: FilterTagsListProps) {
  const { searchFilters: texts, searchTags } = lang.storefront
  // Flattens the choices into pairs of id and type, in the order of the record's keys: two
  // languages and one grade make three tags. The type stays with the id for the lookup, the React
  // key and the click.
  const chosen = (Object.keys(tagsToShow) as FilterType[]).flatMap((filterType) =>
    (tagsToShow[filterType] ?? []).map((id) => ({ id, filterType })),
  )
  return (
    <ul className="filter-tags-list tag-container" aria-label={texts.chosenFilters}>
      {chosen.map(({ id, filterType }) => {
        // The option may be missing, for instance while its list is. The tag then has no label or
        // name but can still be removed, and its button is named after the filter type.
        const option = allPossibleTags[filterType]?.data.find((one) => one.id === id)
        const TagOfType = filterType === FILTER_TYPE.STANDARDS ? StandardTag : Tag
        return (
          <TagOfType key={`${filterType} ${id}`} item={option ?? {}} label={option && searchTags[filterType]}>
            <button
              type="button"
              className="button edit-tag p-icon-times"
              aria-label={stringFormat(texts.removeFilter, nameOf(option ?? {}) || searchTags[filterType])}
              onClick={() => onTagDidClick({ id, filterType }, false)}
            />
          </TagOfType>
        )
      })}
      <li className="clear-filters-link tag">
        <button type="button" className="button button-tertiary edit-tag" onClick={() => onFilterReset()}>
          {texts.clearAll}
        </button>
      </li>
    </ul>
  )
}

interface TagProps {
  item: Pick<FilterOption, 'title' | 'name' | 'section'> & { sectionName?: string }
  label?: string
  children?: ReactNode
}

/**
 * Puts sectionName, where there is one, in the place of section, so that Tag and nameOf need to
 * know only one field.
 */
export function StandardTag({ item, ...tag }: TagProps) {
  return <Tag {...tag} item={{ ...item, section: item.sectionName ?? item.section }} />
}

function Tag({ item, label, children }: TagProps) {
  const name = nameOf(item)
  const limit = Environment.mobile ? 30 : 50
  // A name of exactly the limit stays whole. On a desktop one of 51 characters is cut to 50 plus
  // dots, and the full name moves into the tooltip.
  const isCut = name.length > limit
  return (
    <li className="tag ov-chip" title={isCut ? name : ''} data-tt={isCut ? 'tooltip' : undefined}>
      <span className="tag-label">{label}</span>
      <span className="tag-value">{isCut ? `${name.slice(0, limit)}...` : name}</span>
      {children}
    </li>
  )
}

/**
 * A title 'Fractions' with section 'A' gives 'Fractions [A]'. With neither title nor name the
 * result is an empty string, which lets the caller's || fall back.
 */
const nameOf = ({ title, name = '', section }: TagProps['item']) => (title ?? name) + (section ? ` [${section}]` : '')
