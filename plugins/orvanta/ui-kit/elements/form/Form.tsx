import clsx from 'clsx'
import { type FormEvent, memo, type ReactNode, useState } from 'react'
import { connectFields } from './connectFields.ts'
import { type FormOnChange, type FormRecord, storeFieldValue } from './fieldChange.ts'

export interface FormProps {
  wrapperCls?: string
  /** Written in place: each field's latest value under the field's key. */
  form?: FormRecord
  formDidChange?: (form: FormRecord) => unknown
  onSubmit?: (event: FormEvent<HTMLFormElement>) => unknown
  children?: ReactNode
}

/** Collects the values of the fields that stand directly in it or in one of its rows. */
export const Form = memo(function Form({
  wrapperCls = '',
  form,
  formDidChange,
  // Without a handler, Enter in a field would load the page anew and lose what was typed.
  onSubmit = (event) => event.preventDefault(),
  children,
}: FormProps) {
  const [ownRecord] = useState<FormRecord>({})
  const record = form ?? ownRecord
  const handleChange: FormOnChange = (value, source) => {
    storeFieldValue(record, value, source)
    formDidChange?.(record)
  }
  return (
    <form className={clsx('ov-form', wrapperCls)} onSubmit={onSubmit}>
      {connectFields(children, 'ov-form-child', handleChange)}
    </form>
  )
})
