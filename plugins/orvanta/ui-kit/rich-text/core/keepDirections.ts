import type { Node } from 'prosemirror-model'
import { Decoration } from 'prosemirror-view'
import { beginsFromRight, hasRightToLeft, readsFromRight } from '#foundation/locale/readsFromRight.ts'
import { schema } from './schema.ts'

/** Sets Arabic lines that begin with a Latin name from the right while they are written, too. */
export function keepDirections(doc: Node): Decoration[] {
  if (!hasRightToLeft(doc.textContent)) return []
  const turned: Decoration[] = []
  const words = wordsOfLists(doc)
  const arabicLists = new Set<Node | null>()
  doc.descendants((node, position, parent) => {
    if (!node.isTextblock) {
      const isArabic =
        node.type === schema.nodes.listItem ? arabicLists.has(parent) : readsFromRight(words.get(node) ?? '')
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

/** All lists, each with the words that tell its direction: for a list within another its own, as `wordsOfList` has them. */
export function wordsOfLists(doc: Node): Map<Node, string> {
  const lists = new Map<Node, string>()
  let endOfOutermost = 0
  doc.descendants((node, position) => {
    if (isList(node)) {
      lists.set(node, position < endOfOutermost ? ownWords(node) : node.textBetween(0, node.content.size, ' '))
      endOfOutermost = Math.max(endOfOutermost, position + node.nodeSize)
    }
    return !node.isTextblock
  })
  return lists
}

function ownWords(list: Node): string {
  let words = ''
  list.descendants((node) => {
    if (node.isTextblock) words += ` ${node.textContent}`
    return !node.isTextblock && !isList(node)
  })
  return words
}

const isList = ({ type }: Node) => type === schema.nodes.bulletList || type === schema.nodes.orderedList
