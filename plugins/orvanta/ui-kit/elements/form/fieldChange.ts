import type { Component } from 'react'

/** A field's own key, or the field itself, whose `id` is then the key. */
export type FieldSource = string | Component<{ id?: string }>

/** How a field tells the form around it of its new value. */
export type FormOnChange = (value: unknown, source: FieldSource) => unknown

export type FormRecord = Record<string, unknown>

/** Writes a reported value under its field's key; values that say nothing are stored as the empty text. */
export function storeFieldValue(form: FormRecord, value: unknown, source: FieldSource): void {
  const key = typeof source === 'string' ? source : source?.props.id
  form[key || 'unknown key'] = value || ''
}
