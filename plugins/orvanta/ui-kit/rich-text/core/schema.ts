import { type Node, type NodeSpec, Schema } from 'prosemirror-model'
import { tableNodes } from 'prosemirror-tables'
import { isMediaAddress } from '#foundation/richText/addresses.ts'
import { AUDIO_CLASS, FORMULA_CLASS, PROMPT_CLASS } from '#foundation/richText/keptMarkup.ts'
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { readAttributes } from './attributes.ts'
import { readCss, writeCss } from './css.ts'
import { marks } from './marks.ts'
import { BLOCK_PROPERTIES } from './styleNames.ts'

export const LIST_PROPERTIES = ['font-size', 'font-family', 'padding']

// biome-ignore format: a list
export const IMAGE_PROPERTIES = [
  'border-style', 'border-width', 'float', 'margin', 'margin-bottom', 'margin-left', 'margin-right', 'margin-top',
  'max-height', 'max-width',
]

/** The inline CSS that shows a block's data. */
export const blockStyleFn = (block: Node): string => writeCss(block.attrs.data ?? {})

/**
 * ProseMirror leaves out an attribute that is null, so a block without styles gets no empty style
 * attribute.
 */
const styleOf = (node: Node) => ({ style: blockStyleFn(node) || null })
const readBlock = (element: HTMLElement) => ({ data: readCss(element, BLOCK_PROPERTIES) })
const data = { default: {} }

/**
 * The spec is spread last, so a node can replace any of these defaults. It replaces them whole:
 * heading has to list data again beside its level.
 */
const textblock = (tag: string, spec?: NodeSpec): NodeSpec => ({
  group: 'block',
  content: 'inline*',
  attrs: { data },
  parseDOM: [{ tag, getAttrs: readBlock }],
  toDOM: (node) => [tag, styleOf(node), 0],
  ...spec,
})

const list = (tag: string): NodeSpec => ({
  group: 'block',
  content: 'listItem+',
  attrs: { data, start: { default: null } },
  parseDOM: [
    { tag, getAttrs: (element) => ({ data: readCss(element, LIST_PROPERTIES), start: readNumber(element, 'start') }) },
  ],
  toDOM: (node) => [tag, { ...styleOf(node), start: node.attrs.start }, 0],
})

const atom = (spec: NodeSpec): NodeSpec => ({ group: 'inline', inline: true, atom: true, ...spec })

/** One schema for all editors: each keeps what its own toolbar can't make. */
export const schema = new Schema({
  nodes: {
    doc: { content: 'block+' },
    paragraph: textblock('p'),
    heading: textblock('h1', {
      attrs: { data, level: { default: 1 } },
      defining: true,
      parseDOM: [1, 2, 3, 4, 5, 6].map((level) => ({
        tag: `h${level}`,
        getAttrs: (element) => ({ ...readBlock(element), level }),
      })),
      toDOM: (node) => [`h${node.attrs.level}`, styleOf(node), 0],
    }),
    codeBlock: textblock('pre', { code: true, defining: true, whitespace: 'pre' }),
    figure: textblock('figure'),
    blockquote: {
      group: 'block',
      content: 'block+',
      defining: true,
      parseDOM: [{ tag: 'blockquote' }],
      toDOM: () => ['blockquote', 0],
    },
    bulletList: list('ul'),
    orderedList: list('ol'),
    listItem: { content: 'paragraph block*', defining: true, parseDOM: [{ tag: 'li' }], toDOM: () => ['li', 0] },
    ...tableNodes({ tableGroup: 'block', cellContent: 'block+', cellAttributes: {} }),
    text: { group: 'inline' },
    hardBreak: {
      group: 'inline',
      inline: true,
      selectable: false,
      linebreakReplacement: true,
      // Lets a break count as a line end when text is taken from the document, so the words on
      // both sides don't run together.
      leafText: () => '\n',
      parseDOM: [{ tag: 'br' }],
      toDOM: () => ['br'],
    },
    formula: atom({
      attrs: { formula: { default: '' } },
      leafText: (node) => node.attrs.formula,
      parseDOM: [{ tag: `[class*="${FORMULA_CLASS}"]`, priority: 70, getAttrs: readFormula }],
      toDOM: (node) => ['span', { class: FORMULA_CLASS }, node.attrs.formula],
    }),
    image: atom({
      attrs: { src: {}, alt: { default: null }, width: { default: null }, height: { default: null }, css: data, data },
      draggable: true,
      parseDOM: [{ tag: 'img[src]', getAttrs: readImage }],
      toDOM: (node) => ['img', imageAttributes(node)],
    }),
    audio: atom({
      attrs: { src: {} },
      parseDOM: [{ tag: `audio, span.${AUDIO_CLASS}`, getAttrs: readAudio }],
      // This is the form in the editor. The stored HTML of a sound is written by writeAtom in
      // writeInline.ts, so a change here doesn't alter it, but the parse rule must still match
      // what is built here.
      toDOM: (node) => ['audio', { src: node.attrs.src, controls: '', preload: 'none' }],
    }),
    prompt: atom({
      attrs: { id: {} },
      parseDOM: [{ tag: `input.${PROMPT_CLASS}[data-cloze]`, getAttrs: ({ dataset }) => ({ id: dataset.cloze }) }],
      toDOM: (node) => [
        'input',
        { class: PROMPT_CLASS, readonly: '', tabindex: -1, 'aria-label': 'Prompt', 'data-cloze': node.attrs.id },
      ],
    }),
    entity: atom({
      attrs: { type: {}, data, text: { default: '' } },
      leafText: (node) => node.attrs.text,
      parseDOM: [
        { tag: 'span[data-entity]', getAttrs: readCopiedEntity },
        {
          tag: `span.${PROMPT_CLASS}`,
          // A stored blank keeps its data in data attributes, which dataset gives back under
          // camel-case names: data-selected-text becomes selectedText. writeEntity turns them
          // round again.
          getAttrs: ({ dataset, textContent }) => ({ type: 'BLANK', data: { ...dataset }, text: textContent }),
        },
      ],
      toDOM: ({ attrs: { type, data, text } }) => [
        'span',
        { class: 'ov-rich-text__entity', 'data-entity': JSON.stringify({ type, data }) },
        text,
      ],
    }),
  },
  marks,
})

/**
 * Used for the editor's view and for the stored HTML alike. The data comes last, so an attribute
 * in it would win over one of the same name before it.
 */
export function imageAttributes({ attrs: { src, alt, width, height, css, data } }: Node) {
  return { src, alt, width, height, style: writeCss(css, IMAGE_PROPERTIES) || null, ...data }
}

/**
 * Takes whole numbers without a sign or unit: "120" gives 120, while "50%", "120px" and a missing
 * attribute give null.
 */
function readNumber(element: Element, name: string): number | null {
  const text = element.getAttribute(name) ?? ''
  return /^\d+$/.test(text) ? Number(text) : null
}

/** One that was copied from a page is typeset, and holds its LaTeX in a note. */
function readFormula(element: HTMLElement) {
  // The annotation has to be preferred, as the text of the whole typeset element would hold the
  // formula's visible signs as well as its LaTeX.
  return { formula: (element.querySelector('annotation') ?? element).textContent }
}

/**
 * An address that isMediaAddress turns down makes the result false, so the element doesn't become
 * an image node.
 */
function readImage(element: HTMLElement) {
  const src = element.getAttribute('src')!
  return (
    isMediaAddress(src) && {
      src,
      alt: element.getAttribute('alt'),
      width: readNumber(element, 'width'),
      height: readNumber(element, 'height'),
      css: readCss(element, IMAGE_PROPERTIES),
      data: readAttributes(element, []),
    }
  )
}

function readAudio(element: HTMLElement) {
  // A sound is stored in two forms: an audio element with its own src, or a span around an audio
  // element with a source. The first address found counts, and an empty src falls through to the
  // inner elements.
  const src = element.getAttribute('src') || element.querySelector('audio[src], source[src]')?.getAttribute('src')
  return Boolean(src && isMediaAddress(src)) && { src }
}

/** An entity on its way through the clipboard. */
function readCopiedEntity({ dataset, textContent }: HTMLElement) {
  try {
    // Broken JSON throws here, and so does the text "null" when it is taken apart; both end in the
    // catch. Other values without a string type are refused by the check below.
    const { type, data } = JSON.parse(dataset.entity!)
    return typeof type === 'string' && isPlainObject(data) && { type, data, text: textContent }
  } catch {
    // Somebody else's attribute of the same name: its words are read as text.
    return false
  }
}
