export type DefaultStyleValue = string | number | boolean

export const USUAL_FONT_SIZE = 36

/** The style that new lesson text gets. The text tools change it; it lasts as long as the page, but a colour is for one text. */
export const DefaultEditorStyle: Record<string, DefaultStyleValue> = {
  'font-family': 'Open Sans',
  'font-size': USUAL_FONT_SIZE,
  color: '',
  'background-color': '',
  BOLD: false,
  ITALIC: false,
  STRIKETHROUGH: false,
  UNDERLINE: false,
}

export const getDefaultTextStyle = (name: string): DefaultStyleValue | undefined => DefaultEditorStyle[name]

export function setDefaultTextStyle(name: string, value: DefaultStyleValue): void {
  DefaultEditorStyle[name] = value
}

/** Once the text has words that they were picked for, or on a page that has no tool to take them back. */
export function forgetPickedColors(): void {
  Object.assign(DefaultEditorStyle, { color: '', 'background-color': '' })
}
