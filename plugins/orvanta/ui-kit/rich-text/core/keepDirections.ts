import type { Node } from 'prosemirror-model'
import { Decoration } from 'prosemirror-view'
import { beginsFromRight, hasRightToLeft, readsFromRight } from '#foundation/locale/readsFromRight.ts'
import { schema } from './schema.ts'

/** Sets Arabic lines that begin with a Latin name from the right while they are written, too. */
export function keepDirections(doc: Node): Decoration[] {
  if (!hasRightToLeft(doc.textContent)) return []
  const turned: Decoration[] = []
  const arabicLists = new Set<Node | null>()
  doc.descendants((node, position, parent) => {
    if (!node.isTextblock) {
      const isArabic =
        node.type === schema.nodes.listItem ? arabicLists.has(parent) : isList(node) && readsFromRight(wordsOf(node))
      if (isArabic) arabicLists.add(node)
      return true
    }
    const text = node.textContent
    if (beginsFromRight(text) === false && readsFromRight(text, arabicLists.has(parent))) {
      turned.push(
        Decoration.node(position, position + node.nodeSize, { style: 'direction: rtl; unicode-bidi: isolate' }),
      )
    }
    return false
  })
  return turned
}

/** They tell the direction of a list or a table. */
export const wordsOf = (node: Node): string => node.textBetween(0, node.content.size, ' ')

export const isList = ({ type }: Node): boolean => type === schema.nodes.bulletList || type === schema.nodes.orderedList
