/**
 * Gives the names of block types and styles, and tells styles that carry a value from plain ones.
 * The two property lists are derived from the objects above them, so a new entry in BLOCK_STYLES
 * also reaches the schema's block reader and wrapLooseText, which read CSS by that list.
 */
export const BLOCK_TYPE = {
  UNSTYLED: 'unstyled',
  HEADER_ONE: 'header-one',
  HEADER_TWO: 'header-two',
  HEADER_THREE: 'header-three',
  HEADER_FOUR: 'header-four',
  HEADER_FIVE: 'header-five',
  HEADER_SIX: 'header-six',
  UNORDERED_LIST_ITEM: 'unordered-list-item',
  ORDERED_LIST_ITEM: 'ordered-list-item',
  BLOCKQUOTE: 'blockquote',
  PULLQUOTE: 'pullquote',
  CODE: 'code-block',
  ATOMIC: 'atomic',
} as const

export type BlockType = (typeof BLOCK_TYPE)[keyof typeof BLOCK_TYPE]

export const INLINE_STYLE = {
  BOLD: 'BOLD',
  CODE: 'CODE',
  ITALIC: 'ITALIC',
  STRIKETHROUGH: 'STRIKETHROUGH',
  UNDERLINE: 'UNDERLINE',
} as const

/** Inline styles that carry a value: their names read "font-size_24px". */
export const CUSTOM_STYLES = {
  FONT_SIZE: 'font-size',
  FONT_FAMILY: 'font-family',
  COLOR: 'color',
  BACKGROUND_COLOR: 'background-color',
  MARGIN_LEFT: 'margin-left',
} as const

export const BLOCK_STYLES = {
  TEXT_ALIGN: 'text-align',
  WHITE_SPACE: 'white-space',
  LINE_HEIGHT: 'line-height',
  MARGIN_TOP: 'margin-top',
  MARGIN_BOTTOM: 'margin-bottom',
} as const

export const CUSTOM_PROPERTIES: readonly string[] = Object.values(CUSTOM_STYLES)
export const BLOCK_PROPERTIES: readonly string[] = Object.values(BLOCK_STYLES)

export const DEFAULT_INDENTATION = '    '

/**
 * Expects the bare property: font-size is custom, but font-size_24px isn't found until splitStyle
 * has taken it apart.
 */
export const isCustomStyle = (name: string): boolean => CUSTOM_PROPERTIES.includes(name)

/** The property and the value of a style name; a plain style has no value. */
export function splitStyle(name: string): [property: string, value: string | undefined] {
  // "font-size_24px" gives font-size and 24px; "BOLD" has no underscore, so its value is
  // undefined.
  const [property = '', value] = name.split('_')
  return [property, value]
}
