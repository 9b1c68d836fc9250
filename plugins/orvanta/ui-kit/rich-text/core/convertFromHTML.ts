/*
 * Turns HTML into a document of the editor's schema in three stages. The element is first brought
 * into shape by `prepareElement`, then parsed with the plug-ins' rules ahead of the schema's, and
 * last tidied. Tidying walks down the finished tree and builds it anew: it parts paragraphs around
 * entities that want a block of their own and trims the ends of lines. The parting has to come
 * before the trimming, because it creates new ends.
 */
import { DOMParser, Fragment, type Node, type TagParseRule } from 'prosemirror-model'
import { parseHtml } from '#foundation/utils/parseHtml.ts'
import type { EditorPlugin } from './EditorPlugin.ts'
import { entityOf } from './entities.ts'
import { prepareElement } from './prepareElement.ts'
import { schema } from './schema.ts'

/** The content that stored HTML stands for. What the schema doesn't know is left out; its words stay. */
export function convertFromHTML(html: string | null | undefined, plugins: readonly EditorPlugin[] = []): Node {
  // Null and undefined are read like an empty text.
  return stateFromElement(parseHtml(html ?? ''), plugins)
}

/**
 * Works on a deep copy, so the caller's element, which may be on the page, stays as it is.
 */
export function stateFromElement(element: Element, plugins: readonly EditorPlugin[] = []): Node {
  const root = element.cloneNode(true) as Element
  const content = createParser(plugins).parse(prepareElement(root))
  return tidy(
    content,
    plugins.flatMap((plugin) => plugin.blockEntities ?? []),
  )
}

export function createParser(plugins: readonly EditorPlugin[]): DOMParser {
  const parser = DOMParser.fromSchema(schema)
  const own = plugins.flatMap(({ htmlToEntity }): TagParseRule[] => {
    if (!htmlToEntity) return []
    const getAttrs = (element: HTMLElement) => {
      const entity = htmlToEntity(element)
      // An entity that brings its own `text` overrides the element's. False hands the element on
      // to the next rule.
      return entity ? { text: element.textContent, ...entity } : false
    }
    return [{ tag: '*', node: 'entity', getAttrs }]
  })
  // The first matching rule wins, and `*` matches every element, so a plug-in is asked before the
  // editor reads anything its own way.
  return own.length > 0 ? new DOMParser(schema, [...own, ...parser.rules]) : parser
}

function tidy(parent: Node, blockEntities: string[]): Node {
  const blocks = parent.children.flatMap((block) => {
    if (!block.isTextblock) return [tidy(block, blockEntities)]
    // Paragraphs directly in a list item stay whole, with their entities inside the line. Those in
    // quotes and table cells are parted.
    const isFree = block.type === schema.nodes.paragraph && parent.type !== schema.nodes.listItem
    return (isFree ? splitAtEntities(block, blockEntities) : [block]).map(trimLines)
  })
  return parent.copy(Fragment.from(blocks))
}

/** The paragraph, parted around the entities that get a block of their own. */
function splitAtEntities(paragraph: Node, types: string[]): Node[] {
  const blocks: Node[] = []
  let start = 0
  const takeText = (end: number) => {
    const part = paragraph.cut(start, end)
    // Blank text between two entities makes no paragraph, but a line break alone does.
    if (part.children.some((child) => !child.isText || child.text!.trim())) blocks.push(part)
  }
  paragraph.forEach((child, offset) => {
    if (!types.includes(entityOf(child)?.type ?? '')) return
    takeText(offset)
    // The figure takes over the paragraph's attributes, and with them its style data.
    blocks.push(schema.nodes.figure!.create(paragraph.attrs, child))
    start = offset + child.nodeSize
  })
  // Any entity found moves `start` past itself, so 0 means that there was none.
  if (start === 0) return [paragraph]
  takeText(paragraph.content.size)
  return blocks
}

/** Drops a single space at both ends of each line, and the last break of a block, which shows no line. */
function trimLines(block: Node): Node {
  // In code every space counts.
  if (block.type.spec.code) return block
  const isEdge = (node?: Node) => !node || node.type === schema.nodes.hardBreak
  const children = block.children.flatMap((child, index, all) => {
    // Of two breaks at the end just the last goes, so the empty line that the first one makes
    // stays.
    if (!child.isText) return isEdge(child) && index === all.length - 1 ? [] : [child]
    let text = child.text!
    // Two or more spaces at the start are left alone. Neighbours are looked up in the untrimmed
    // list.
    if (isEdge(all[index - 1])) text = text.replace(/^ (?! )/, '')
    if (isEdge(all[index + 1])) text = text.replace(/ $/, '')
    // ProseMirror doesn't allow empty text nodes, so a text that was a mere space goes altogether.
    return text ? [schema.text(text, child.marks)] : []
  })
  return block.copy(Fragment.from(children))
}
