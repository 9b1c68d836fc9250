import sanitizeHtml from 'sanitize-html'
import { refusal } from '../http/refusal.ts'

/** No text nests deeper, and the library's time grows with the square of the depth. */
const DEEPEST = 200

const TAGS = `p div span br hr h1 h2 h3 h4 h5 h6 blockquote pre code ul ol li a b strong i em u ins s strike del sub sup
  small mark figure figcaption img audio source input table caption colgroup col thead tbody tfoot tr th td`

const STYLES = `color background-color font-size font-family font-weight font-style text-decoration text-align text-indent
  white-space line-height vertical-align direction list-style-type float width height min-width max-width max-height
  margin margin-top margin-right margin-bottom margin-left margin-inline-start padding padding-left
  border border-style border-width border-color border-collapse`

/** Words, measures, font names and colours: nothing that fetches or computes. */
const PLAIN_VALUE = /^(?:[\p{L}\p{N}\s#%.,'"+_-]|(?:rgb|hsl)a?\([\w\s.,%/]*\))*$/iu

const PROMPT_ATTRIBUTES = 'value placeholder size readonly disabled autocomplete autocorrect autocapitalize spellcheck'
const CELL = ['colspan', 'rowspan', 'scope', 'align', 'valign', 'width', 'height']
const PROMPT = /^cloze-prompt(\s|$)/
const STYLE = /(<\w+(?: [\w-]+(?:="[^"]*")?)*? style=")([^"]*)/g
const BLANK = /(<span contenteditable="false" class="cloze-prompt"[^<>]*)>/g

const wordsOf = (text: string) => text.split(/\s+/)

const OPTIONS: sanitizeHtml.IOptions = {
  allowedTags: wordsOf(TAGS),
  allowedAttributes: {
    '*': ['class', 'style', 'dir', 'lang', 'title', 'data-*'],
    a: ['href', 'target', 'rel'],
    audio: ['controls', 'src'],
    col: ['span', 'width'],
    img: ['src', 'alt', 'width', 'height'],
    input: [{ name: 'type', values: ['text', 'button'] }, ...wordsOf(PROMPT_ATTRIBUTES)],
    ol: ['start', 'type'],
    source: ['src', 'type'],
    span: ['contenteditable'],
    table: ['border', 'cellpadding', 'cellspacing', 'align', 'width', 'summary'],
    td: CELL,
    th: CELL,
  },
  allowedStyles: { '*': Object.fromEntries(wordsOf(STYLES).map((name) => [name, [PLAIN_VALUE]])) },
  allowedSchemes: ['http', 'https', 'mailto'],
  allowedSchemesByTag: { img: ['http', 'https', 'data'], audio: ['http', 'https'], source: ['http', 'https'] },
  selfClosing: ['br', 'col', 'hr', 'img', 'input', 'source'],
  exclusiveFilter: ({ tag, attribs }) => tag === 'input' && !PROMPT.test(attribs.class ?? ''),
}

/** Rich text as it may be stored and shown to others: what our editors write stays, and nothing that could run. */
export function cleanRichText(html: string): string {
  let depth = 0
  const onOpenTag = () => {
    if (++depth > DEEPEST) throw refusal(400, 'error.invalid.request')
  }
  // The library writes tightly. Pages compare and rewrite stored texts as strings, with the spaces that our editors write.
  return sanitizeHtml(html, { ...OPTIONS, onOpenTag, onCloseTag: () => depth-- })
    .replace(STYLE, (_, before: string, styles: string) => before + spaced(styles))
    .replace(BLANK, '$1 >')
}

function spaced(styles: string): string {
  return styles.replaceAll(':', ': ').replace(/(&quot;)|;/g, (_, quote?: string) => quote ?? '; ')
}
