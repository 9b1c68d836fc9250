/*
 * Turns captions, figures that hold blocks and loose inline content into plain blocks, after
 * dropping the elements whose content isn't read. The steps change the tree in place and build on
 * each other: wrapLooseText comes last, so it also sees what the earlier steps have moved into a
 * div, a cell or a list item.
 */
import { readCss, writeCss } from './css.ts'
import { BLOCK_PROPERTIES } from './styleNames.ts'

const BLOCKS = 'p, h1, h2, h3, h4, h5, h6, pre, figure, blockquote, ul, ol, li, table, div, hr, section, article'
const UNREAD = 'script, style, title, noscript, template, iframe, object, embed, select, textarea, svg'

/** Brings HTML into the shape that the schema reads without loss. The element is changed. */
export function prepareElement(root: Element): Element {
  for (const element of root.querySelectorAll(UNREAD)) element.remove()
  for (const caption of root.querySelectorAll('caption, figcaption')) {
    const paragraph = root.ownerDocument.createElement('p')
    paragraph.append(...caption.childNodes)
    if (caption.tagName === 'CAPTION') caption.parentElement?.before(paragraph)
    else caption.parentElement?.after(paragraph)
    caption.remove()
  }
  // Captions are out by now, so a paragraph inside a caption doesn't cost a picture its figure. A
  // figure that still holds a table or a pre gives way to its content.
  for (const figure of root.querySelectorAll('figure')) {
    if (figure.querySelector(BLOCKS)) figure.replaceWith(...figure.childNodes)
  }
  for (const container of root.querySelectorAll('li, td, th, blockquote, div')) wrapLooseText(container)
  return root
}

/** Text that lies directly in a list item or a cell gets a paragraph, which takes over the block styles. */
function wrapLooseText(container: Element): void {
  const style = writeCss(readCss(container, BLOCK_PROPERTIES))
  let paragraph: Element | undefined
  // A copy, because moving a child into the paragraph changes the live childNodes.
  for (const child of [...container.childNodes]) {
    if (holdsBlock(child)) {
      paragraph = undefined
      continue
    }
    if (!paragraph) {
      // White space alone starts no paragraph, but a no-break space does: it isn't among the four
      // characters.
      if (child.nodeType !== child.ELEMENT_NODE && !/[^ \t\r\n]/.test(child.nodeValue ?? '')) continue
      if (child.nodeType === child.COMMENT_NODE) continue
      paragraph = container.ownerDocument.createElement('p')
      if (style) paragraph.setAttribute('style', style)
      child.before(paragraph)
    }
    paragraph.append(child)
  }
}

function holdsBlock(node: ChildNode): boolean {
  if (node.nodeType !== node.ELEMENT_NODE) return false
  return (node as Element).matches(BLOCKS) || (node as Element).querySelector(BLOCKS) !== null
}
