/*
 * Shows a menu for the sort field and a button for the direction. It keeps no state: each choice
 * goes out as a complete Sorting through onChange, and the display changes only once the owner
 * passes the new value back in. In the resource list that handler stores the choice and reloads.
 */
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { DropdownButton } from '#ui-kit/elements/buttons/DropdownButton.tsx'

export interface Sorting {
  field: 'name' | 'lastUpdatedOn'
  dir: 'asc' | 'desc'
}

/**
 * Also the list's fallback when no choice is stored.
 */
export const NEWEST_FIRST: Sorting = { field: 'lastUpdatedOn', dir: 'desc' }
export const BY_NAME: Sorting = { field: 'name', dir: 'asc' }

interface SortMenuProps {
  sorting: Sorting
  showField?: boolean
  showDirection?: boolean
  onChange: (sorting: Sorting) => void
}

/** By name or by date, and which way round. A newly chosen field begins the way that it is mostly wanted. */
export function SortMenu({ sorting, showField = true, showDirection = true, onChange }: SortMenuProps) {
  const { sortBy, ascending, descending } = lang.drive.list
  const { nameLbl, modifiedDateLbl } = lang.resourceAttachment.resourceList
  const isAscending = sorting.dir === 'asc'
  // Each action carries its own direction, so picking the name while it runs descending turns it
  // back to ascending.
  const choices = [
    { text: nameLbl, action: BY_NAME },
    { text: modifiedDateLbl, action: NEWEST_FIRST },
  ]
  // Compared by field alone: name descending equals neither preset, yet the name must keep its
  // check mark.
  const chosen = choices.find(({ action }) => action.field === sorting.field)
  const options = choices.map((choice) => ({
    ...choice,
    icon: choice === chosen ? 'p-icon-check' : 'ov-sort-menu__gap',
  }))
  return (
    <div className="ov-sort-menu">
      {showField && (
        <DropdownButton
          buttonCls="button-tertiary"
          iconCls="p-icon-unsorted"
          title={`${sortBy}: ${chosen?.text}`}
          tooltip={sortBy}
          options={options}
          onSelect={({ action }) => onChange(action as Sorting)}
        />
      )}
      {showDirection && (
        <Button
          buttonType={3}
          icon={isAscending ? 'p-icon-sort-amount-asc' : 'p-icon-sort-amount-desc'}
          tooltip={isAscending ? ascending : descending}
          action={() => onChange({ ...sorting, dir: isAscending ? 'desc' : 'asc' })}
        />
      )}
    </div>
  )
}
