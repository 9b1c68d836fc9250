import { isMediaAddress, namesFileServer } from './addresses.ts'

export const FORMULA_CLASS = 'mathquill-embedded-latex'
export const PROMPT_CLASS = 'cloze-prompt'
export const AUDIO_CLASS = 'cke-audio'

/** Characters of a formula that is drawn. The time that it takes grows faster than its length; this one takes 50 ms at most. */
export const LONGEST_FORMULA = 1000
/** Columns or rows that one cell may take. */
const WIDEST_SPAN = 100

const CLASSES = [FORMULA_CLASS, PROMPT_CLASS, AUDIO_CLASS]

const wordsOf = (text: string) => text.split(/\s+/)

/** The elements that rich text consists of. */
export const KEPT_TAGS = wordsOf(`p div span br hr h1 h2 h3 h4 h5 h6 blockquote pre code ul ol li
  a b strong i em u ins s strike del sub sup small mark figure figcaption img audio source input
  table caption colgroup col thead tbody tfoot tr th td`)

const STYLES = wordsOf(`color background-color font-size font-family font-weight font-style text-decoration text-align
  text-indent white-space line-height vertical-align direction list-style-type float width height min-width max-width
  max-height margin margin-top margin-right margin-bottom margin-left margin-inline-start padding padding-left
  border border-style border-width border-color border-collapse
  --ov-marker-font-size --ov-marker-font-family --ov-marker-color`)

/** Those that give nothing another size or place. */
const SIZELESS_STYLES = wordsOf('color background-color font-weight font-style font-family')

/** Words, measures, font names and colours: nothing that fetches or computes. */
const PLAIN_VALUE = /^(?:[\p{L}\p{N}\s#%.,'"+_-]|(?:rgb|hsl)a?\([\w\s.,%/]*\))*$/iu

/**
 * What stays of an attribute's value in rich text, or nothing if the attribute goes. The text's other attributes are up
 * to the cleaner. Server and pages share this, as some texts reach a page without the server.
 */
export function keptValue(attribute: string, value: string): string | undefined {
  switch (attribute) {
    case 'class':
      return (
        wordsOf(value)
          .filter((name) => CLASSES.includes(name))
          .join(' ') || undefined
      )
    case 'style':
      return keptStyles(value) || undefined
    case 'src':
      return isMediaAddress(value) ? value : undefined
    case 'href':
      return namesFileServer(value) ? undefined : value
    case 'colspan':
    case 'rowspan':
    case 'span':
      return boundedSpan(value)
    case 'srcset':
    case 'background':
    case 'poster':
      // No editor names pictures so.
      return undefined
    default:
      return value
  }
}

function boundedSpan(value: string): string | undefined {
  const span = Number.parseInt(value, 10)
  if (!(span >= 0)) return undefined
  return span > WIDEST_SPAN ? String(WIDEST_SPAN) : value
}

/** What stays of an element's styles within a line, where no box holds them back. */
export const keptInLine = (css: string): string => keptStyles(css, SIZELESS_STYLES)

function keptStyles(css: string, names = STYLES): string {
  const declarations = css.split(';').filter((declaration) => declaration.trim())
  const kept = declarations.filter((declaration) => isKept(declaration, names))
  return kept.length === declarations.length ? css : kept.map((declaration) => declaration.trim()).join('; ')
}

function isKept(declaration: string, names: string[]): boolean {
  const at = declaration.indexOf(':')
  const [name, value] = [declaration.slice(0, at).trim().toLowerCase(), declaration.slice(at + 1)]
  // A negative margin would lay the text over what stands beside it.
  return names.includes(name) && PLAIN_VALUE.test(value) && !(name.startsWith('margin') && /(?:^|\s)-/.test(value))
}
