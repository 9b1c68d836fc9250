/*
 * Renders the visible filter groups as a form of checkboxes or radio buttons, each group with its
 * own folding and show-all state. What is chosen isn't kept here: an option is checked when its id
 * is in the group's `selectedFilters`, and a change travels up through the callbacks as the option
 * with its new state. The tick therefore moves only when the owner passes new `selectedFilters`.
 */
import clsx from 'clsx'
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { FilterOption } from './createFilterLists.ts'
import { FILTER_TYPE } from './FILTER_TYPE.ts'
import { STOREFRONT_CONSTANTS } from './STOREFRONT_CONSTANTS.ts'
import { StarRating } from './StarRating.tsx'
import type { FilterGroup } from './StorefrontStore.ts'

type Choose = (option: FilterOption, isChecked: boolean) => unknown

interface SearchFiltersProps {
  title: string
  filterData: readonly FilterGroup[]
  onFilterDidClick: Choose
  /** Read by the layout around it. */
  layoutRole?: string
}

/** The storefront's filters, a group for each. */
export function SearchFilters({ title, filterData, onFilterDidClick }: SearchFiltersProps) {
  return (
    <div className="search-filters">
      <div className="search-filters-inner ov-card">
        <h2 className="search-filter-title">{title}</h2>
        <form aria-label={title}>
          {filterData
            .filter(({ visible }) => visible)
            .map((group) => (
              <SearchFilterGroup
                key={group.allPossibleFilters.type}
                {...group}
                onFilterItemDidClick={onFilterDidClick}
              />
            ))}
        </form>
      </div>
    </div>
  )
}

/**
 * `visible` is left out because `SearchFilters` settles it before a group is rendered.
 */
interface SearchFilterGroupProps extends Omit<FilterGroup, 'visible'> {
  /**
   * How many options show before the user asks for more; 0 starts the group with all of them.
   */
  maxVisibleFilter?: number
  onFilterItemDidClick: Choose
}

export function SearchFilterGroup(props: SearchFilterGroupProps) {
  const { title, wrapperCls, collapsible, controlType, selectedFilters, allPossibleFilters, onFilterItemDidClick } =
    props
  const { maxVisibleFilter = STOREFRONT_CONSTANTS.FILTER.FILTERQTYDEFAULT } = props
  // A limit of 0 would cut the list down to nothing, so such a group starts expanded. A later
  // change of the limit doesn't reset this.
  const [showAll, setShowAll] = useState(maxVisibleFilter === 0)
  const [collapsed, setCollapsed] = useState(false)
  const { showAllLink, showLessLink } = lang.storefront.searchFilters
  const options = allPossibleFilters.data
  const count = selectedFilters.length
  // Once something is selected the full list shows, so that no selected option hides behind the
  // limit, and the toggle goes away. With 8 options and a limit of 5, five show at first; ticking
  // one shows all 8, and unticking it goes back to five unless `showAll` was set.
  const shown = showAll || count > 0 ? options : options.slice(0, maxVisibleFilter)
  const heading = (
    <>
      {title} {count > 0 && <span className="selected-count ov-num">({count})</span>}
    </>
  )
  return (
    <fieldset className={clsx('form-row', wrapperCls)} aria-label={title}>
      {collapsible ? (
        <button
          type="button"
          className="field-title"
          aria-expanded={!collapsed}
          onClick={() => setCollapsed(!collapsed)}
        >
          {heading}
          <span className={clsx('field-collapsible', collapsed ? 'collapsed p-icon-caret-down' : 'p-icon-caret-up')} />
        </button>
      ) : (
        <div className="field-title">{heading}</div>
      )}
      {!collapsed && shown.length > 0 && (
        <div className="ov-list basic">
          {shown.map((item) => (
            <SearchFilterOption
              key={item.id}
              item={item}
              controlType={controlType}
              checked={selectedFilters.includes(item.id)}
              onChange={(isChecked) => onFilterItemDidClick(item, isChecked)}
            />
          ))}
        </div>
      )}
      {!collapsed && count === 0 && options.length > maxVisibleFilter && (
        <button
          type="button"
          className="toggle-show-filters button button-tertiary"
          onClick={() => setShowAll(!showAll)}
        >
          {showAll ? `- ${showLessLink}` : `+ ${showAllLink}`}
        </button>
      )}
    </fieldset>
  )
}

interface SearchFilterOptionProps {
  item: FilterOption
  controlType?: FilterGroup['controlType']
  checked: boolean
  onChange: (isChecked: boolean) => unknown
}

/**
 * The filter type is the input's name, which makes radio buttons of one type exclude each other in
 * the browser. For ratings the option's id is itself the number of stars, so an id of 4 fills
 * four.
 */
export function SearchFilterOption({ item, controlType = 'checkbox', checked, onChange }: SearchFilterOptionProps) {
  const { lesson, assessment, orvantaObjectMarker } = lang.productPage.objectTypes
  // Compared by title even where `name` is what the user sees, so titles must carry the same
  // localized texts as `objectTypes`.
  const isOwnType = item.title === lesson || item.title === assessment
  return (
    <label className="checkbox-column ov-check">
      <input
        type={controlType}
        name={item.filterType}
        checked={checked}
        onChange={({ target }) => onChange(target.checked)}
      />
      <i className={clsx(controlType === 'radio' && 'mod-radio')} />
      {item.filterType === FILTER_TYPE.RATING ? (
        <StarRating rating={item.id} postlude={() => `\u00a0${lang.storefront.searchFilters.andUp}`} />
      ) : (
        <span>
          {item.name ?? item.title} {isOwnType && <small>{orvantaObjectMarker}</small>}
        </span>
      )}
    </label>
  )
}
