/** One entry of a choice as the control knows it; pages deal in the items themselves. */
export interface Option {
  id: string
  text: string
  item: unknown
}

/** Which fields of an item hold its text and its value; items without fields are their own text. */
export interface OptionFields {
  textField?: string
  valueField?: string
  /** Gives the text to show for the one that an item holds. */
  translate?: (text: string) => string
}

export function optionsOf(items: readonly unknown[], fields: OptionFields): Option[] {
  const ids = new Map<string, number>()
  return items.map((item) => {
    const id = idOf(item, fields)
    const earlier = ids.get(id) ?? 0
    ids.set(id, earlier + 1)
    return { id: earlier ? `${id} (${earlier})` : id, text: textOf(item, fields), item }
  })
}

/** The option that a page's value stands for: the item itself, a copy of it, or just its value. */
export function findOption(options: readonly Option[], value: unknown, fields: OptionFields): Option | undefined {
  if (value === undefined || value === null || value === '') return undefined
  return options.find(({ item }) => item === value) ?? options.find(({ id }) => id === idOf(value, fields))
}

export function textOf(item: unknown, { textField, valueField, translate }: OptionFields): string {
  const text = String(fieldOf(item, textField) ?? fieldOf(item, valueField) ?? '')
  return translate?.(text) ?? text
}

function idOf(item: unknown, { textField, valueField }: OptionFields): string {
  return String(fieldOf(item, valueField || undefined) ?? fieldOf(item, textField) ?? '')
}

function fieldOf(item: unknown, field: string | undefined): unknown {
  if (typeof item !== 'object' || item === null) return item
  return field ? (item as Record<string, unknown>)[field] : undefined
}
