/*
 * Copies font size and family from the text of a list to the list's own `data` and derives its
 * left padding, in framed editors only.
 */
import type { Node } from 'prosemirror-model'
import type { Css } from '../../core/css.ts'
import { schema } from '../../core/schema.ts'
import { cssOf } from '../../core/writeInline.ts'
import type { HtmlEditorPlugin } from '../types.ts'

/** Bullets and numbers take the largest size and the last family of their items' text. */
export const bulletFix: HtmlEditorPlugin = {
  name: 'bulletFix',
  fix(content, { isFramed }) {
    if (!isFramed) return
    content.doc.descendants((node, position) => {
      if (isList(node)) {
        const data = { ...node.attrs.data, ...listStyle(node) }
        // Writing only real differences lets the repeated fixing come to rest.
        const isOther = Object.keys(data).some((property) => data[property] !== node.attrs.data[property])
        if (isOther) content.setNodeAttribute(position, 'data', data)
      }
      return !node.isTextblock
    })
  },
}

export const isList = ({ type }: Node) => type === schema.nodes.bulletList || type === schema.nodes.orderedList

function listStyle(list: Node): Css {
  const css: Css = {}
  let largest = 0
  list.descendants((node) => {
    const { 'font-size': size = '', 'font-family': family } = cssOf(node)
    if (family) css['font-family'] = family
    if (Number.parseFloat(size) > largest) {
      largest = Number.parseFloat(size)
      css['font-size'] = size
    }
    // A nested list is not entered, as its text sets its own bullets.
    return !isList(node)
  })
  // With sizes of 18px and 24px, a numbered list gets 48px and a bulleted one 24px.
  const padding = list.type === schema.nodes.orderedList ? Math.floor(2 * largest) : largest
  return largest > 0 ? { ...css, padding: `0px 0px 0px ${padding}px` } : css
}
