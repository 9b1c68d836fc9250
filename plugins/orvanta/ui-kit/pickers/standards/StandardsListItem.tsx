/*
 * Draws one standard as a list row, either inside a checkbox or as plain wording, with an optional
 * button for its details. It keeps no state: the tick comes from the owner, and a change is only
 * reported.
 */
import clsx from 'clsx'
import { type MouseEvent, memo } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { StringFormatter } from '#foundation/locale/StringFormatter.ts'
import type { StandardItem } from '#foundation/records/Standard.ts'
import { IconButton } from '../../elements/buttons/IconButton.tsx'
import { Checkbox, type CheckboxProps } from '../../elements/choices/Checkbox.tsx'
import './standards.css'

/**
 * Rows with a box each need an `id` of their own, as the default is one fixed string that several
 * rows would share.
 */
export interface StandardsListItemProps
  extends Partial<Pick<CheckboxProps, 'id' | 'checked' | 'disabled' | 'wrapperCls' | 'onChange'>> {
  data?: StandardItem
  /** Without a box the row only shows its standard. */
  hasCheckbox?: boolean
  /**
   * Reaches only the checkbox, so a row without one never calls it.
   */
  onClick?: (event: MouseEvent, data: StandardItem) => unknown
  formOnChange?: CheckboxProps['onChange']
  /** Gives the row a button for its details. */
  onDetailDidClick?: (data: StandardItem) => unknown
}

/**
 * Stands in for missing `data`, so that the code and the wording can be read without a check.
 */
const NO_STANDARD = { id: '', code: '', standardText: '' }

/** One standard with its code, its wording and a box to tick. */
export const StandardsListItem = memo(function StandardsListItem({
  id = 'ov-standards-list-item-id-required',
  data = NO_STANDARD,
  checked = false,
  disabled = false,
  hasCheckbox = true,
  wrapperCls,
  onClick,
  onChange,
  formOnChange,
  onDetailDidClick,
}: StandardsListItemProps) {
  // The checkbox's type also allows a function here. It is asked while drawing, and `memo` skips
  // draws whose props are unchanged, so a new answer from the same function shows only once
  // another prop differs. The details button stays usable in a disabled row.
  const isDisabled = typeof disabled === 'function' ? disabled() : disabled
  // The owner hears of a change before the form does, and both get the same arguments.
  const handleChange: CheckboxProps['onChange'] = (...change) => {
    onChange?.(...change)
    formOnChange?.(...change)
  }
  return (
    <li className={clsx('ov-standards-list-item ov-list-item', isDisabled && 'disabled', wrapperCls)}>
      {hasCheckbox ? (
        <Checkbox
          id={id}
          label={data.code}
          checked={checked}
          disabled={isDisabled}
          wrapperCls="ov-standards-list-item__checkbox"
          onClick={(event) => onClick?.(event, data)}
          onChange={handleChange}
        >
          <StandardWording standard={data} />
        </Checkbox>
      ) : (
        <StandardWording standard={data} />
      )}
      {onDetailDidClick && (
        <IconButton
          icon="p-icon-info-circle"
          label={StringFormatter.format(lang.standards.input.details, data.code)}
          onClick={() => onDetailDidClick(data)}
        />
      )}
    </li>
  )
})

export function StandardWording({ standard }: { standard: StandardItem }) {
  return (
    <div className="ov-standards-list-item__content">
      <span className="ov-standards-list-item__reference">{standard.code}</span>
      <div className="ov-standards-list-item__description">{standard.standardText}</div>
    </div>
  )
}
