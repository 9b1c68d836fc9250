/** The items after a page has come: the new ones alone, or joined to the old ones without repeating any. */
export function processData<Item extends object>(
  oldItems: readonly Item[],
  newItems: readonly Item[],
  idProperty = 'id',
  append = false,
): Item[] {
  if (!append) return [...newItems]
  const seen = new Set<unknown>()
  return [...oldItems, ...newItems].filter((item) => {
    const id = idOf(item, idProperty)
    if (id === undefined || id === null) return true
    const isNew = !seen.has(id)
    seen.add(id)
    return isNew
  })
}

export const idOf = (item: object, idProperty: string): unknown => (item as Record<string, unknown>)[idProperty]
