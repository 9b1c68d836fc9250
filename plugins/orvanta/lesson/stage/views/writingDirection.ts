import type { Node } from 'prosemirror-model'
import { Plugin } from 'prosemirror-state'
import { Decoration, DecorationSet } from 'prosemirror-view'
import { LocaleStore } from '#foundation/locale/LocaleStore.ts'
import { readsFromRight } from '#foundation/locale/readsFromRight.ts'
import { wordsOfLists } from '#ui-kit/rich-text/core/keepDirections.ts'
import { schema } from '#ui-kit/rich-text/core/schema.ts'

/** While a list or a table is typed, it stands as it will on the card. An empty line waits where the page's language begins. */
export const writingDirection = new Plugin({
  props: {
    decorations({ doc }) {
      const turned: Decoration[] = []
      const lists = wordsOfLists(doc)
      doc.descendants((node, position) => {
        const turn = (style: string) => turned.push(Decoration.node(position, position + node.nodeSize, { style }))
        if (isTurned(node, lists.get(node))) turn('direction: rtl')
        if (node.type === schema.nodes.table && readsFromRight(node.textBetween(0, node.content.size, ' '))) {
          turn('text-align: right')
        }
        return !node.isTextblock
      })
      return DecorationSet.create(doc, turned)
    },
  },
})

function isTurned(node: Node, wordsOfList?: string): boolean {
  if (wordsOfList === undefined) return node.isTextblock && node.content.size === 0 && LocaleStore.isRTL()
  return readsFromRight(wordsOfList) ?? LocaleStore.isRTL()
}
