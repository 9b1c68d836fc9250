import clsx from 'clsx'
import type { ReactNode } from 'react'
import type { FormOnChange } from '../form/fieldChange.ts'

/** The settings that all choices with a title share. */
export interface LabelledProps {
  id: string
  label: string
  value: unknown
  hideLabel?: boolean
  wrapperCls?: string
  formOnChange?: FormOnChange
}

type Kind = 'combobox' | 'dropdown' | 'multiselect'

interface LabelledChoiceProps extends Pick<LabelledProps, 'id' | 'label' | 'hideLabel' | 'wrapperCls'> {
  kind: Kind
  children: ReactNode
}

/** A title before a choice; the choice names itself by it. */
export function LabelledChoice({ kind, id, label, hideLabel, wrapperCls, children }: LabelledChoiceProps) {
  return (
    <label
      className={clsx(
        `ov-form__${kind}`,
        'ov-form-element ov-form-element-wrapper',
        hideLabel && 'mod-hide-label',
        wrapperCls,
      )}
      htmlFor={id}
    >
      <span className="ov-form-element__field-label" id={labelIdOf(id)}>
        {label}
      </span>
      {children}
    </label>
  )
}

/** What the choice inside gets from its place. */
export const labelledControl = (kind: Kind, id: string) => ({
  id,
  className: `ov-element-${kind} ov-form-element__component mod-ov-rw`,
  'aria-labelledby': labelIdOf(id),
})

const labelIdOf = (id: string) => `${id}-label`

export const DEFAULT_CONFIG = { placeholder: 'Please select...', data: ['hello', 'world'] }
