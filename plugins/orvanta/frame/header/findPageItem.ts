import type { HeaderItem } from './HeaderNavigation.tsx'

/** The navigation item that the current page belongs to. */
export function findPageItem(items: readonly HeaderItem[], path: string): HeaderItem | undefined {
  const find = (href: string) => items.find((item) => firstSegment(item.href) === firstSegment(href))
  const item = find(path)
  return item?.parentHref ? find(item.parentHref) : item
}

const firstSegment = (path = '') => path.split('/').find(Boolean) ?? ''
