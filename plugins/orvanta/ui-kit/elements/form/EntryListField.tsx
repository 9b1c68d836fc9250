// Kept for its names: nothing in the product uses this file.

import type { ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { EntryTable, type EntryTableConfig } from './EntryTable.tsx'
import { type EntryList, withOneEmptyEntry, withoutEmptyEnd } from './entryList.ts'

export interface EntryListFieldProps extends BaseProps {
  value?: EntryList
  config?: EntryTableConfig
  onChange?: (value: EntryList) => unknown
}

/** A table of entries that always offers one more to fill in. */
export class EntryListField extends BaseComponent<EntryListFieldProps> {
  static override readonly defaultProps: EntryListFieldProps = {
    ...BaseComponent.defaultProps,
    value: { title: {}, entries: [] },
    config: {},
    onChange: () => {},
  }

  handleChange = (value: EntryList): void => {
    this.props.onChange?.({ ...value, entries: withoutEmptyEnd(value.entries) })
  }

  override render(): ReactNode {
    const { title, entries } = this.props.value!
    const value = { title, entries: withOneEmptyEntry(entries) }
    return <EntryTable config={this.props.config} value={value} onChange={this.handleChange} />
  }
}
