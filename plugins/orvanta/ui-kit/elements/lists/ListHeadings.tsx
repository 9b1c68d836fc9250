import clsx from 'clsx'

export interface ListHeading {
  title: string
  sortField?: string
  /** A class of the heading. */
  sortStyle?: string
  /** The list is sorted by this field. */
  isSelected?: boolean
  isSortedAscending?: boolean
}

interface ListHeadingsProps {
  headings: ListHeading[]
  onSort?: (sortField: string) => unknown
}

/** The first row of a list, whose entries sort it. */
export function ListHeadings({ headings, onSort }: ListHeadingsProps) {
  return (
    <li className="ov-list__headings">
      {headings.map(({ title, sortField, sortStyle, isSelected, isSortedAscending }) => {
        const className = clsx(
          'ov-list__heading',
          sortStyle,
          isSelected && 'mod-selected',
          isSelected && (isSortedAscending ? 'p-icon-caret-up' : 'p-icon-caret-down'),
        )
        return onSort && sortField ? (
          <button key={title} type="button" className={className} data-repeats onClick={() => onSort(sortField)}>
            {title}
          </button>
        ) : (
          <span key={title} className={className}>
            {title}
          </span>
        )
      })}
    </li>
  )
}
