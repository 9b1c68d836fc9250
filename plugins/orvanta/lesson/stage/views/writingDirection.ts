import type { Node } from 'prosemirror-model'
import { Plugin } from 'prosemirror-state'
import { Decoration, DecorationSet } from 'prosemirror-view'
import { LocaleStore } from '#foundation/locale/LocaleStore.ts'
import { readsFromRight } from '#foundation/locale/readsFromRight.ts'
import { schema } from '#ui-kit/rich-text/core/schema.ts'

const LISTS = [schema.nodes.bulletList, schema.nodes.orderedList]

/** While a list is typed, it stands as it will on the card. An empty line waits where the page's language begins. */
export const writingDirection = new Plugin({
  props: {
    decorations({ doc }) {
      const turned: Decoration[] = []
      doc.descendants((node, position) => {
        if (isTurned(node)) {
          turned.push(Decoration.node(position, position + node.nodeSize, { style: 'direction: rtl' }))
        }
        return !node.isTextblock
      })
      return DecorationSet.create(doc, turned)
    },
  },
})

function isTurned(node: Node): boolean {
  if (!LISTS.includes(node.type)) return node.isTextblock && node.content.size === 0 && LocaleStore.isRTL()
  return readsFromRight(node.textContent) ?? LocaleStore.isRTL()
}
