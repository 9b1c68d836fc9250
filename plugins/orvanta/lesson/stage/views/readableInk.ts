/*
 * Colours hard-to-read words in the editor through decorations, which change the view and leave
 * the document and its marks as they are.
 */
import { Plugin } from 'prosemirror-state'
import { Decoration, DecorationSet } from 'prosemirror-view'
import { schema } from '#ui-kit/rich-text/core/schema.ts'
import { CUSTOM_STYLES } from '#ui-kit/rich-text/core/styleNames.ts'
import { inkOfWords } from './inkOn.ts'

/** While words are typed, they have the ink that they will have on the card. */
export const readableInk = (readFill: () => string | undefined) =>
  new Plugin({
    props: {
      decorations({ doc }) {
        const inked: Decoration[] = []
        // The callback returns nothing, so the walk goes on into the children. A node without
        // colour or highlight marks gets no ink.
        doc.descendants((node, position) => {
          const styleOf = (name: string): string | undefined => schema.marks[name]!.isInSet(node.marks)?.attrs.value
          const ink = inkOfWords(styleOf(CUSTOM_STYLES.COLOR), styleOf(CUSTOM_STYLES.BACKGROUND_COLOR), readFill())
          if (ink) inked.push(Decoration.inline(position, position + node.nodeSize, { style: `color: ${ink}` }))
        })
        return DecorationSet.create(doc, inked)
      },
    },
  })
