/** A table with the same keys and other values. */
export function mapTable<Table extends object, Value>(
  table: Table,
  toValue: (entry: Table[keyof Table], key: keyof Table) => Value,
): Record<keyof Table, Value> {
  const keys = Object.keys(table) as (keyof Table)[]
  return Object.fromEntries(keys.map((key) => [key, toValue(table[key], key)])) as Record<keyof Table, Value>
}
