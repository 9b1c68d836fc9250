/*
 * Lays fields out in a row and hands their changes on. connectFields gives each component in the
 * row the row's own handler, so a change goes from the field to the row and then to the form.
 * `formIgnore` cuts that path.
 */
import clsx from 'clsx'
import { Children, memo, type ReactNode } from 'react'
import { connectFields } from './connectFields.ts'
import type { FormOnChange } from './fieldChange.ts'

export interface FormRowProps {
  wrapperCls?: string
  /**
   * Set by connectFields when the row stands directly in a Form or in another row.
   */
  formOnChange?: FormOnChange
  /** Keeps the changes of the row's fields from the form. */
  formIgnore?: boolean
  flexEnd?: boolean
  noticeMe?: boolean
  hidden?: boolean
  flexRow?: boolean
  children?: ReactNode
}

export const FormRow = memo(function FormRow({
  wrapperCls = '',
  formOnChange,
  formIgnore = false,
  flexEnd = false,
  noticeMe = false,
  hidden = false,
  flexRow = false,
  children,
}: FormRowProps) {
  const handleChange: FormOnChange = (value, source) => {
    if (!formIgnore) formOnChange?.(value, source)
  }
  // `Children.count` counts null and false too, so a child left out by a condition still counts
  // towards `mod-multiple-children`.
  return (
    <div
      className={clsx(
        'ov-form-row',
        Children.count(children) > 1 && 'mod-multiple-children',
        flexEnd && 'mod-flex-end',
        noticeMe && 'mod-notice-me',
        hidden && 'mod-hidden',
        flexRow && 'mod-flex-row',
        wrapperCls,
      )}
    >
      {connectFields(children, 'ov-form-row-child', handleChange)}
    </div>
  )
})
