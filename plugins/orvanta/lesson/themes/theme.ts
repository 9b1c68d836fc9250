export const TEMPLATES = Object.freeze({
  SEGMENT: 'segment',
  BLANK: 'blank',
  TITLE: 'title',
  SUBTITLE: 'subtitle',
  BULLET: 'bullet',
  COLUMN: 'column',
  COMPARISON: 'comparison',
})

export const ELEMENTS = Object.freeze({
  TITLE: 'title',
  SUBTITLE: 'subtitle',
  BULLET: 'bullet',
  LEFTCOLUMN: 'leftcolumn',
  RIGHTCOLUMN: 'rightcolumn',
})

/** Keys of the texts under `core.text.template`. */
export const PLACEHOLDERS = Object.freeze({
  TITLE: 'titleTpl',
  SUBTITLE: 'subtitleTpl',
  BULLET: 'bulletTpl',
  CONTENT: 'contentTpl',
})

export const THEME_TYPES = Object.freeze({ SYSTEM: 'SYSTEM', CUSTOM: 'CUSTOM' })

/** "Light", which every school has. */
export const DEFAULT_THEME_ID = '89c09dfec40a4e63a16b430c891031f0'

/** The colours of texts by which the school's themes are known in a lesson, as no palette offers them. */
export const THEME_INKS = Object.freeze({ lightHeading: '#3d2b57', lightText: '#24222e', darkText: '#f1edf8' })

export type ThemeType = keyof typeof THEME_TYPES

/** A text box of a template, as it is stored: placed on a card of the standard size. */
export interface ThemeElement {
  left?: number
  top?: number
  width?: number
  height?: number
  transform?: string
  fontSize?: number
  fontFamily?: string
  fontColor?: string
  bold?: boolean
  bullet?: boolean
  /** The height of a spacer line above and below the placeholder. */
  padding?: number
  /** One of `PLACEHOLDERS`. */
  placeholder?: string
  placeholderColor?: string
}

/** An element with its texts ready for a card: `content` and `placeholder` are HTML. */
export interface PreparedElement extends ThemeElement {
  _placeholder?: string
  fontStyles: string
  content: string
  placeholder: string
}

export interface ThemeTemplate<Element = ThemeElement> {
  name?: string
  backgroundColor?: string
  backgroundImage?: string
  elements?: Record<string, Element>
}

export interface ThemeRecord {
  id?: string
  name?: string
  /** The templates by name, as a record or as JSON text, on their own or under a member `content`. */
  content?: unknown
}

export interface ParsedTheme {
  id: string
  name: string
  templates: Record<string, ThemeTemplate<PreparedElement>>
}

/** What a list of themes shows of one. */
export interface ThemeSummary {
  id: string
  name: string
  template: ThemeTemplate<PreparedElement>
  element: Partial<PreparedElement>
}
