import type { Node } from 'prosemirror-model'
import { AUDIO_CLASS, FORMULA_CLASS, PROMPT_CLASS } from '#foundation/richText/keptMarkup.ts'
import { escapeText, escapeValue, writeAttributes } from './attributes.ts'
import { type Css, withUnit, writeCss } from './css.ts'
import type { EditorPlugin, Entity } from './EditorPlugin.ts'
import { STYLE_TAGS } from './marks.ts'
import { imageAttributes, schema } from './schema.ts'
import { isCustomStyle } from './styleNames.ts'

export interface WriteOptions {
  plugins?: readonly EditorPlugin[]
  /** Each formula gets an outer span, which carries its size. */
  wrapFormulas?: boolean
  /** Links lose their address. */
  stripLink?: boolean
}

/** An element around a run of text. */
interface Wrapper {
  tag: string
  opening: string
}

/** The HTML inside a block of text. Neighbours with the same styles share their elements. */
export function writeInline(block: Node, options: WriteOptions): string {
  const texts = block.type.spec.code ? block.children.map((child) => child.text) : protectSpaces(block.children)
  const open: Wrapper[] = []
  let html = ''
  const closeTo = (depth: number) => {
    while (open.length > depth) html += `</${open.pop()!.tag}>`
  }
  block.children.forEach((child, index) => {
    const text = texts[index]
    if (text === '') return
    const wrappers = wrappersOf(child, options)
    const differing = open.findIndex((wrapper, depth) => wrapper.opening !== wrappers[depth]?.opening)
    if (differing >= 0) closeTo(differing)
    for (const wrapper of wrappers.slice(open.length)) {
      open.push(wrapper)
      html += wrapper.opening
    }
    html += text === undefined ? writeAtom(child, block, options) : escapeText(text)
  })
  closeTo(0)
  // An empty last line shows only with a break of its own.
  const endsEmpty = !block.lastChild || block.lastChild.type === schema.nodes.hardBreak
  return endsEmpty && !block.type.spec.code ? `${html}<br>` : html
}

/** The texts as HTML keeps them: leading and repeated spaces don't collapse, and those that end a line go. */
function protectSpaces(children: readonly Node[]): (string | undefined)[] {
  const line = children.map((child) => child.text ?? (child.type === schema.nodes.hardBreak ? '\n' : '\ufffc')).join('')
  const kept = line.replace(/[ \t]+/g, (run, at: number) => {
    if (at === 0 || line[at - 1] === '\n') return '\u00a0'.repeat(run.length)
    const endsLine = (line[at + run.length] ?? '\n') === '\n'
    return endsLine ? DROPPED.repeat(run.length) : ' '.padEnd(run.length, '\u00a0')
  })
  let offset = 0
  return children.map((child) => {
    offset += child.nodeSize
    return child.isText ? kept.slice(offset - child.nodeSize, offset).replaceAll(DROPPED, '') : undefined
  })
}

/** Holds the place of a character, so that the offsets stay. */
const DROPPED = '\0'

function wrappersOf(node: Node, { stripLink, wrapFormulas }: WriteOptions): Wrapper[] {
  const wrap = (tag: string, attributes = {}) => ({ tag, opening: `<${tag}${writeAttributes(attributes)}>` })
  const link = schema.marks.link!.isInSet(node.marks)?.attrs
  const css = cssOf(node)
  if (wrapFormulas && node.type === schema.nodes.formula) delete css['font-size']
  // A picture's margin is its own.
  if (node.type === schema.nodes.image) delete css['margin-left']
  const style = writeCss(css)
  return [
    ...(link ? [wrap('a', stripLink ? {} : { href: link.href, ...link.attributes })] : []),
    ...(style ? [wrap('span', { style })] : []),
    ...node.marks.flatMap(({ type }) => (STYLE_TAGS[type.name] ? [wrap(STYLE_TAGS[type.name]!)] : [])),
  ]
}

/** The custom styles of a run. */
export function cssOf(node: Node): Css {
  const custom = node.marks.filter((mark) => isCustomStyle(mark.type.name))
  return Object.fromEntries(custom.map((mark) => [mark.type.name, mark.attrs.value]))
}

function writeAtom(node: Node, block: Node, { plugins = [], wrapFormulas }: WriteOptions): string {
  const { formula, src, id } = node.attrs
  switch (node.type.name) {
    case 'formula': {
      const span = `<span class="${FORMULA_CLASS}">${escapeText(formula)}</span>`
      const size = cssOf(node)['font-size']
      const style = size ? `font-size:${withUnit('font-size', size)}` : null
      return wrapFormulas ? `<span${writeAttributes({ style })}>${span}</span>` : span
    }
    case 'image':
      return `<img${writeAttributes(imageAttributes(node))}>`
    case 'audio':
      return block.type === schema.nodes.figure
        ? `<audio${writeAttributes({ src })} controls></audio>`
        : `<span class="${AUDIO_CLASS}"><audio controls><source${writeAttributes({ src })}></audio></span>`
    case 'prompt':
      return (
        `<input class="${PROMPT_CLASS}" type="text" autocomplete="off" autocorrect="off" autocapitalize="off" ` +
        `spellcheck="false" readonly data-cloze="${escapeValue(id)}" />`
      )
    case 'entity':
      return writeEntity(node.attrs as Entity, plugins)
    default:
      return '<br>'
  }
}

/** A blank stays one in an editor that lacks its plug-in; of other entities the words stay. */
function writeEntity(entity: Entity, plugins: readonly EditorPlugin[]): string {
  const html = plugins.map((plugin) => plugin.entityToHTML?.(entity)).find(Boolean)
  if (html) return html
  const text = escapeValue(entity.text ?? '')
  if (entity.type !== 'BLANK') return text
  const data = Object.entries(entity.data)
    .filter(([key, value]) => /^[a-z][a-z0-9]*$/i.test(key) && value !== undefined)
    .map(([key, value]) => [`data-${key.replace(/[A-Z]/g, '-$&').toLowerCase()}`, String(value)])
  return `<span contenteditable="false" class="${PROMPT_CLASS}"${writeAttributes(Object.fromEntries(data))} >${text}</span>`
}
