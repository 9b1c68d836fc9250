import { sidewardKeys } from '../readingDirection.ts'

/** Where a key leads from a node of a tree: up, down, to either end, into an open branch or out of it. */
export function findTreeGoal(node: HTMLElement, key: string): HTMLElement | undefined {
  const all = node.closest('[role=tree]')!.querySelectorAll<HTMLElement>('[role=treeitem]')
  const nodes = [...all].filter((other) => !other.closest('[hidden]'))
  const index = nodes.indexOf(node)
  const [inward, outward] = sidewardKeys(node)
  const isOpen = node.getAttribute('aria-expanded') === 'true'
  if (key === 'ArrowDown') return nodes[index + 1] ?? node
  if (key === 'ArrowUp') return nodes[index - 1] ?? node
  if (key === 'Home') return nodes[0]
  if (key === 'End') return nodes.at(-1)
  if (key === inward && isOpen && levelOf(nodes[index + 1]) > levelOf(node)) return nodes[index + 1]
  if (key === outward && !isOpen) return nodes.slice(0, index).findLast((other) => levelOf(other) < levelOf(node))
  return undefined
}

const levelOf = (node?: Element) => Number(node?.getAttribute('aria-level'))
