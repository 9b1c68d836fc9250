// Kept for its names: nothing in the product uses this file.

import type { Entry, EntryList } from './entryList.ts'

export interface EntryTableConfig {
  /** The fields of each entry; without them, those that the value has. */
  columns?: string[]
}

interface EntryTableProps {
  value: EntryList
  config?: EntryTableConfig
  onChange: (value: EntryList) => void
}

/** One row for the titles and one for each entry, with a text field for each column. */
export function EntryTable({ value, config, onChange }: EntryTableProps) {
  const { title, entries } = value
  const columns = config?.columns ?? columnsOf(value)
  const handleEntryChange = (place: number, changed: Entry) =>
    onChange({ title, entries: entries.map((entry, index) => (index === place ? changed : entry)) })
  return (
    <div className="ov-entry-table">
      <EntryRow
        name="Title"
        className="mod-title"
        columns={columns}
        entry={title}
        onChange={(changed) => onChange({ title: changed, entries })}
      />
      {entries.map((entry, index) => (
        <EntryRow
          // biome-ignore lint/suspicious/noArrayIndexKey: an entry is nothing but its place and its texts
          key={index}
          name={`${index + 1}`}
          columns={columns}
          entry={entry}
          onChange={(changed) => handleEntryChange(index, changed)}
        />
      ))}
    </div>
  )
}

interface EntryRowProps {
  name: string
  className?: string
  columns: string[]
  entry: Entry
  onChange: (entry: Entry) => void
}

function EntryRow({ name, className, columns, entry, onChange }: EntryRowProps) {
  return (
    <div className={className}>
      {columns.map((column) => (
        <input
          key={column}
          className="form-control"
          aria-label={`${column} ${name}`}
          value={String(entry[column] ?? '')}
          onChange={(event) => onChange({ ...entry, [column]: event.target.value })}
        />
      ))}
    </div>
  )
}

function columnsOf({ title, entries }: EntryList): string[] {
  const columns = new Set([title, ...entries].flatMap((entry) => Object.keys(entry)))
  return columns.size ? [...columns] : ['text']
}
