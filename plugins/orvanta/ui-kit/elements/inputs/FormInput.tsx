/*
 * Puts a label before an ElementInput and ties the two by id, so each needs an id of its own on
 * the page.
 */
import clsx from 'clsx'
import { memo } from 'react'
import { ElementInput, type ElementInputProps } from './ElementInput.tsx'

/**
 * `name` is left out because the label's text serves as the name.
 */
export interface FormInputProps extends Omit<ElementInputProps, 'name'> {
  label: string
}

/** A plain input with its label. */
export const FormInput = memo(function FormInput({
  wrapperCls = '',
  id = 'ov-form-input-EXAMPLE-generated-id',
  label = 'Form Input EXAMPLE Label - please change me',
  onChange,
  ...rest
}: FormInputProps) {
  // `formOnChange` travels in `rest`, so changes still reach a form that this stands in directly.
  return (
    <span className={clsx('ov-element-form-input ov-form-element', wrapperCls)}>
      <label className="ov-element-form-input__label ov-form-element__label" htmlFor={id}>
        {label}
      </label>
      <ElementInput
        {...rest}
        wrapperCls="mod-form mod-ov-rw ov-form-element__component"
        name={label}
        id={id}
        onChange={onChange}
      />
    </span>
  )
})
