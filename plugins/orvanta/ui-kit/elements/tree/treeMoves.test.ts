/*
 * Tests how rows move by pointer and by keyboard, on trees written as short strings. Each case
 * parses its string into nodes, finds the moved row by its id, plans the move and writes the
 * resulting tree back as a string to compare.
 */
import { expect, test } from 'vitest'
import { type KeyMove, planKeyMove, planMove, rowsOf, type TreeItem, type TreeMove } from './treeMoves.ts'

/** "a(bc)d" is a tree in which b and c are the children of a; "e()" takes children but has none. */
function tree(text: string): TreeItem[] {
  // The last list is the one being filled. An opening bracket starts the list of the node just
  // added, so it must follow a letter.
  const levels: TreeItem[][] = [[]]
  for (const sign of text) {
    const nodes = levels.at(-1)!
    if (sign === '(') {
      const children: TreeItem[] = []
      Object.assign(nodes.at(-1)!, { children, expanded: true })
      levels.push(children)
    } else if (sign === ')') levels.pop()
    else nodes.push({ id: sign })
  }
  return levels[0]!
}

const write = (nodes: TreeItem[]): string =>
  nodes.map(({ id, children }) => id + (Array.isArray(children) ? `(${write(children)})` : '')).join('')

// The place counts the rows that are left without the dragged node and its contents. In the last
// case these are a, d and e, so place 2 is after d.
test.each([
  ['abcd', 'a', 2, 0, 'bcad', 'a place further down'],
  ['abcd', 'd', 0, 0, 'dabc', 'the top'],
  ['abc', 'c', 1, 1, 'acb', 'a leaf takes nobody in'],
  ['a(b)c', 'c', 2, 1, 'a(bc)', 'into the node above'],
  ['a(b)c', 'c', 1, 0, 'a(cb)', 'between a node and its child'],
  ['a()b', 'b', 1, 1, 'a(b)', 'into an empty node'],
  ['a(bc)d', 'b', 3, -1, 'a(c)db', 'out of its node'],
  ['a(b(c)d)e', 'b', 2, 0, 'a(db(c))e', 'with what is in it'],
])('%s: %s to %i, %i deeper, gives %s (%s)', (before, id, place, drift, after) => {
  const treeData = tree(before)
  const dragged = rowsOf(treeData).find(({ node }) => node.id === id)!
  const move = planMove(treeData, dragged, place, drift)
  expect(write(move.treeData)).toBe(after)
  expect(write(treeData)).toBe(before)
  expect(rowsOf(move.treeData)[move.nextTreeIndex]).toMatchObject({ node: dragged.node, path: move.nextPath })
})

const isBesideRoots = ({ nextParent }: TreeMove) => nextParent === null

// In the last case places 2 and 1 lie within a and are refused, so the search reaches place 0. In
// the fifth, b can't leave a because its sibling c follows it.
test.each<[string, string, KeyMove, string | undefined, typeof isBesideRoots | undefined]>([
  ['a(bc)d', 'c', 'up', 'a(cb)d', undefined],
  ['a(bc)d(e)', 'c', 'down', 'a(b)d(ce)', undefined],
  ['a(bc)d', 'c', 'out', 'a(b)cd', undefined],
  ['a(b)cd', 'c', 'in', 'a(bc)d', undefined],
  ['a(bc)d', 'b', 'out', undefined, undefined],
  ['ab', 'b', 'down', undefined, undefined],
  ['a(bc)d', 'd', 'up', 'da(bc)', isBesideRoots],
])('%s: %s moved %s by keyboard gives %s', (before, id, key, after, canDrop) => {
  const treeData = tree(before)
  const moved = rowsOf(treeData).find(({ node }) => node.id === id)!
  const move = planKeyMove(treeData, moved, key, canDrop)
  expect(move && write(move.treeData)).toBe(after)
})
