import type { MarkSpec, TagParseRule } from 'prosemirror-model'
import { isLinkAddress } from '#foundation/richText/addresses.ts'
import { readAttributes } from './attributes.ts'
import { readCss, writeCss } from './css.ts'
import { CUSTOM_PROPERTIES } from './styleNames.ts'

/** The element that each plain style is written as, outermost first. */
export const STYLE_TAGS: Record<string, string> = {
  BOLD: 'strong',
  ITALIC: 'em',
  UNDERLINE: 'ins',
  STRIKETHROUGH: 'del',
  CODE: 'code',
  SUPERSCRIPT: 'sup',
  SUBSCRIPT: 'sub',
}

const plain = (name: string, parseDOM: TagParseRule[], spec?: MarkSpec): [string, MarkSpec] => [
  name,
  { ...spec, parseDOM, toDOM: () => [STYLE_TAGS[name]!, 0] },
]

/** A rule that looks at the style of any element and leaves the element to the other rules. */
const byStyle = (property: string, read: (value: string) => Record<string, string> | null | false): TagParseRule => ({
  tag: '[style]',
  priority: 90,
  consuming: false,
  getAttrs: (element) => {
    const value = readCss(element, [property])[property]
    return value ? read(value) : false
  },
})

const styled = (property: string, pattern: RegExp) => byStyle(property, (value) => pattern.test(value) && null)

/** Word processors wrap a whole paste in a `b` that isn't bold. */
const isReallyBold = (element: HTMLElement) =>
  !/normal|^[1-4]/.test(readCss(element, ['font-weight'])['font-weight'] ?? '') && null

/** One mark for each property, so that a new value replaces the old one. */
const custom = (property: string): [string, MarkSpec] => [
  property,
  {
    attrs: { value: {} },
    parseDOM: [byStyle(property, (value) => ({ value }))],
    toDOM: (mark) => ['span', { style: writeCss({ [property]: mark.attrs.value }) }, 0],
  },
]

const link: MarkSpec = {
  attrs: { href: {}, attributes: { default: {} } },
  inclusive: false,
  parseDOM: [
    {
      tag: 'a[href]',
      getAttrs: (element) => {
        const href = element.getAttribute('href')!.trim()
        return isLinkAddress(href) && { href, attributes: readAttributes(element, ['rel', 'target', 'title']) }
      },
    },
  ],
  toDOM: ({ attrs }) => ['a', { href: attrs.href, ...attrs.attributes }, 0],
}

/** Marks are named after the styles that they stand for. */
export const marks: Record<string, MarkSpec> = Object.fromEntries([
  ['link', link],
  ...CUSTOM_PROPERTIES.map(custom),
  plain('BOLD', [{ tag: 'strong, b', getAttrs: isReallyBold }, styled('font-weight', /^(bold|[6-9]\d\d)/)]),
  plain('ITALIC', [{ tag: 'em, i' }, styled('font-style', /italic/)]),
  plain('UNDERLINE', [{ tag: 'ins, u' }, styled('text-decoration', /underline/)]),
  plain('STRIKETHROUGH', [{ tag: 'del, s, strike' }, styled('text-decoration', /line-through/)]),
  plain('CODE', [{ tag: 'code', getAttrs: (element) => element.parentElement?.tagName !== 'PRE' && null }]),
  plain('SUPERSCRIPT', [{ tag: 'sup' }, styled('vertical-align', /^super/)], { excludes: 'SUPERSCRIPT SUBSCRIPT' }),
  plain('SUBSCRIPT', [{ tag: 'sub' }, styled('vertical-align', /^sub/)], { excludes: 'SUPERSCRIPT SUBSCRIPT' }),
])
