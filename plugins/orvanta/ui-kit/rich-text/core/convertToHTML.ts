/*
 * Writes a document as HTML, block by block from the top down, with `writeInline` supplying what
 * stands inside a text block. Each block's string is remembered under its node. Nodes never
 * change, so an edit replaces the edited block and those around it, while their neighbours are
 * served from memory. A remembered string depends on the options too, which is why they are fixed
 * when a writer is made.
 */
import type { Node } from 'prosemirror-model'
import type { EditorState } from 'prosemirror-state'
import { type Attributes, writeAttributes } from './attributes.ts'
import { writeCss } from './css.ts'
import { LIST_PROPERTIES, schema } from './schema.ts'
import { BLOCK_PROPERTIES } from './styleNames.ts'
import { type WriteOptions, writeInline } from './writeInline.ts'

export type HtmlWriter = (content: Node) => string

/** The stored form of an editor's content; the empty text is the empty string. */
export function convertToHTML(state: EditorState | null | undefined): string {
  return state ? writeLessonText(state.doc) : ''
}

/** A writer remembers the blocks that it has written, so that a key press costs one block. */
export function createHtmlWriter(options: WriteOptions = {}): HtmlWriter {
  // Weak, so that the strings go when their nodes are no longer used.
  const written = new WeakMap<Node, string>()

  const writeAll = (blocks: readonly Node[]): string => blocks.map(writeOnce).join('')

  function writeOnce(block: Node): string {
    const html = written.get(block) ?? write(block)
    written.set(block, html)
    return html
  }

  function write(block: Node): string {
    const { level, start, data } = block.attrs
    switch (block.type.name) {
      case 'heading':
        return writeTextblock(`h${level}`, block)
      case 'figure':
        // A figure that has lost its content is written as an empty paragraph.
        return writeTextblock(block.childCount > 0 ? 'figure' : 'p', block)
      case 'codeBlock':
        return element('pre', styleOf(block), `<code>${writeInline(block, options)}</code>`)
      case 'bulletList':
      case 'orderedList': {
        // Null and undefined attributes are left out by `writeAttributes`.
        const attributes = { start, style: writeCss(data, LIST_PROPERTIES) || null }
        return element(block.type === schema.nodes.bulletList ? 'ul' : 'ol', attributes, writeAll(block.children))
      }
      case 'table':
        return `<table><tbody>${writeAll(block.children)}</tbody></table>`
      case 'table_row':
        return `<tr>${writeAll(block.children)}</tr>`
      default: {
        const tag = CONTAINER_TAGS[block.type.name]
        return tag ? writeContainer(tag, block) : writeTextblock('p', block)
      }
    }
  }

  function writeTextblock(tag: string, block: Node): string {
    return element(tag, styleOf(block), writeInline(block, options))
  }

  /** A paragraph that is alone in its item, cell or quote needs no element of its own. */
  function writeContainer(tag: string, container: Node): string {
    const { colspan, rowspan } = container.attrs
    // A span of 1 is the default and isn't written. Items and quotes have none, and undefined
    // fails the comparison as well.
    const spans = { colspan: colspan > 1 ? colspan : null, rowspan: rowspan > 1 ? rowspan : null }
    const [first, ...rest] = container.children
    // Other blocks may follow, such as the inner list in `<li>a<ul><li>b</li></ul></li>`. With a
    // second text block, each keeps its own element, or the two would run together.
    const isBare = first?.type === schema.nodes.paragraph && !rest.some((block) => block.isTextblock)
    if (!isBare || !first) return element(tag, spans, writeAll(container.children))
    // The paragraph's style moves to the container, since its own element is gone.
    return element(tag, { ...spans, ...styleOf(first) }, writeInline(first, options) + writeAll(rest))
  }

  return (content) => (isEmptyContent(content) ? '' : writeAll(content.children))
}

/**
 * One empty text block of any type counts as empty, even if it has a style. An empty list or table
 * doesn't.
 */
export function isEmptyContent({ childCount, firstChild }: Node): boolean {
  return childCount === 1 && firstChild!.isTextblock && firstChild!.childCount === 0
}

const CONTAINER_TAGS: Record<string, string> = {
  listItem: 'li',
  blockquote: 'blockquote',
  table_cell: 'td',
  table_header: 'th',
}

/**
 * Shared by all calls of `convertToHTML`: a new writer for each call would remember nothing.
 */
const writeLessonText = createHtmlWriter()

/**
 * Null instead of an empty string, so that no bare `style` attribute is written.
 */
const styleOf = (block: Node) => ({ style: writeCss(block.attrs.data, BLOCK_PROPERTIES) || null })

/**
 * Only the attributes are escaped here. The content must already be HTML.
 */
const element = (tag: string, attributes: Attributes, html: string) =>
  `<${tag}${writeAttributes(attributes)}>${html}</${tag}>`
