import { HashState } from '#foundation/utils/HashState.ts'

/**
 * What the class page's address names: a node of the tree, and beside it the part that is in front. That is the tree
 * itself on a phone, or "more": details or a form over what the node shows.
 */
export interface Place {
  node: string
  part: '' | 'tree' | 'more'
}

const NODE = 'tree-s'
const PART = 'part'

export function placeIn(route: string): Place {
  const read = (key: string) =>
    route
      .split('/')
      .find((segment) => segment.startsWith(`${key}=`))
      ?.slice(key.length + 1) ?? ''
  return { node: read(NODE), part: read(PART) as Place['part'] }
}

/** The present route with another place in it. */
export const toRoute = ({ node, part }: Place) => HashState.formatState(PART, part, HashState.formatState(NODE, node))

export const isSame = (one: Place, other?: Place) => one.node === other?.node && one.part === other.part

/** How the browser's history gets to a place from the present one, so that Back later leads one step back on the page. */
export function planStep(from: Place, to: Place, before?: Place): 'stay' | 'back' | 'replace' | 'push' {
  if (isSame(from, to)) return 'stay'
  // The page has only just been opened.
  if (!from.node && !from.part) return 'replace'
  const closes = isSame(to, before) && (from.part === 'more' || from.node === to.node)
  if (closes || (to.part === 'tree' && before?.part === 'tree')) return 'back'
  // Details and forms don't come back by themselves.
  return from.part === 'more' ? 'replace' : 'push'
}
