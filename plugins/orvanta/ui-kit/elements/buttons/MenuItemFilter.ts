type Resolved<T> = T | ((context: never) => T)

/** A declared menu entry; texts, icons and conditions may depend on the record that the menu is opened for. */
export interface MenuItem {
  text?: Resolved<string>
  icon?: Resolved<string>
  textFn?: (context: never) => string
  iconFn?: (context: never) => string
  permission?: unknown
  capable?: (context: never) => unknown
  type?: string
  header?: boolean
}

export const SEPARATOR = '-'

export const MenuItemFilter = {
  /** The entries that the context may show, without separators or headers that part or name nothing. */
  filter<T extends MenuItem>(items: readonly T[], context: object = {}): T[] {
    return trim(items.filter((item) => admits(item, context)))
  },
}

/** Functions are kept on the entry, so that the same list can be filtered again for another context. */
function admits(item: MenuItem, context: object): boolean {
  if (typeof item.text === 'function') item.textFn = item.text
  if (typeof item.icon === 'function') item.iconFn = item.icon
  if (item.textFn) item.text = item.textFn(context as never)
  if (item.iconFn) item.icon = item.iconFn(context as never)
  if (item.permission !== undefined && item.permission !== true) return false
  return !item.capable || item.capable(context as never) === true
}

function trim<T extends MenuItem>(items: T[]): T[] {
  let start = 0
  let end = items.length
  while (start < end) {
    if (isSeparator(items[start]!)) start++
    else if (isSeparator(items[end - 1]!) || isHeader(items[end - 1]!)) end--
    else break
  }
  const kept = items.slice(start, end)
  return kept.filter((item, index) => !(isSeparator(item) && index > 0 && isSeparator(kept[index - 1]!)))
}

const isSeparator = (item: MenuItem) => item.text === SEPARATOR

const isHeader = (item: MenuItem) => item.type === 'header' || item.header === true
