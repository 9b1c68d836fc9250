import type { Node } from 'prosemirror-model'
import { Plugin } from 'prosemirror-state'
import { Decoration, DecorationSet } from 'prosemirror-view'
import { LocaleStore } from '#foundation/locale/LocaleStore.ts'
import { readsFromRight } from '#foundation/locale/readsFromRight.ts'
import { isList, wordsOf } from '#ui-kit/rich-text/core/keepDirections.ts'
import { schema } from '#ui-kit/rich-text/core/schema.ts'

/** While a list or a table is typed, it stands as it will on the card. An empty line waits where the page's language begins. */
export const writingDirection = new Plugin({
  props: {
    decorations({ doc }) {
      const turned: Decoration[] = []
      doc.descendants((node, position) => {
        const turn = (style: string) => turned.push(Decoration.node(position, position + node.nodeSize, { style }))
        if (isTurned(node)) turn('direction: rtl')
        if (node.type === schema.nodes.table && readsFromRight(wordsOf(node))) turn('text-align: right')
        return !node.isTextblock
      })
      return DecorationSet.create(doc, turned)
    },
  },
})

function isTurned(node: Node): boolean {
  if (isList(node)) return readsFromRight(wordsOf(node)) ?? LocaleStore.isRTL()
  return node.isTextblock && node.content.size === 0 && LocaleStore.isRTL()
}
