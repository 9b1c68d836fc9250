/*
 * Finds addresses anew from the document whenever the view asks for decorations, and draws links
 * over them without touching the document. Links that are stored as marks get the same target and
 * rel.
 */
import { find } from 'linkifyjs'
import type { Node } from 'prosemirror-model'
import { Plugin } from 'prosemirror-state'
import { Decoration, DecorationSet } from 'prosemirror-view'
import { isLinkAddress } from '#foundation/richText/addresses.ts'
import type { EditorPlugin } from '../core/EditorPlugin.ts'
import { schema } from '../core/schema.ts'

/** Shows web and mail addresses in the text as links. What is stored stays plain text. */
export function LinkifyPlugin({ target = '_self' }: { target?: string } = {}): EditorPlugin {
  const opening = { target, rel: 'noopener noreferrer' }
  const findLinks = (content: Node) => {
    const links: Decoration[] = []
    content.descendants(({ text, marks }, position) => {
      // Text that already carries a link mark is skipped, or it would get a second anchor.
      if (!text || schema.marks.link!.isInSet(marks)) return
      for (const { start, end, href } of find(text, { defaultProtocol: 'https' })) {
        if (!isLinkAddress(href)) continue
        // Offsets count within the text node: in a first paragraph "See example.org" starts at 1,
        // so 4 to 15 becomes 5 to 16.
        links.push(Decoration.inline(position + start, position + end, { nodeName: 'a', href, ...opening }))
      }
    })
    return DecorationSet.create(content, links)
  }
  return {
    viewPlugin: new Plugin({
      props: {
        decorations: ({ doc }) => findLinks(doc),
        markViews: {
          link: ({ attrs }) => ({ dom: Object.assign(document.createElement('a'), { href: attrs.href, ...opening }) }),
        },
      },
    }),
  }
}
