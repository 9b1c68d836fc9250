import sanitizeHtml from 'sanitize-html'
import { cutTowers } from '#foundation/richText/cutTowers.ts'
import { KEPT_TAGS, keptValue, PROMPT_CLASS } from '#foundation/richText/keptMarkup.ts'
import { refusal } from '../http/refusal.ts'

/** Tags and named signs, whose number decides how long cleaning takes. A book of two hundred pages has fewer. */
const MOST_MARKS = 60_000

const PROMPT_ATTRIBUTES = 'value placeholder size readonly disabled autocomplete autocorrect autocapitalize spellcheck'
const CELL = ['colspan', 'rowspan', 'scope', 'align', 'valign', 'width', 'height']
const ENDED = /(<(?:br|hr|col|img|source)\b[^<>]*) \/>/g
const BLANK = /(<span contenteditable="false" class="cloze-prompt"[^<>]*)>/g

const wordsOf = (text: string) => text.split(/\s+/)

const ATTRIBUTES: Record<string, sanitizeHtml.AllowedAttribute[]> = {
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
}
const ATTRIBUTE_NAMES = new Set(
  Object.values(ATTRIBUTES)
    .flat()
    .map((allowed) => (typeof allowed === 'string' ? allowed : allowed.name)),
)

const OPTIONS: sanitizeHtml.IOptions = {
  allowedTags: KEPT_TAGS,
  allowedAttributes: ATTRIBUTES,
  parseStyleAttributes: false,
  transformTags: { '*': (tagName, attribs) => ({ tagName, attribs: keptValues(attribs) }) },
  allowedSchemes: ['http', 'https', 'mailto'],
  allowedSchemesByTag: { img: ['http', 'https', 'data'], audio: ['http', 'https'], source: ['http', 'https'] },
  allowProtocolRelative: false,
  // Of deeper ones the words stay: the time of cleaners and of browsers grows with the depth.
  nestingLimit: 200,
  exclusiveFilter: ({ tag, attribs }) => tag === 'input' && attribs.class !== PROMPT_CLASS,
  selfClosing: ['br', 'col', 'hr', 'img', 'input', 'source'],
}

/** What another thread has cleaned for a request that is under way, by the text as it came. */
export const cleanedAhead = new Map<string, string>()

/** Rich text as it may be stored and shown to others: what our editors write stays, and nothing that could run. */
export function cleanRichText(html: string): string {
  const cleaned = cleanedAhead.get(html)
  if (cleaned !== undefined) return cleaned
  // One message may bring thousands of single words.
  if (!/[<>&]/.test(html)) return cutTowers(html)
  if ((html.match(/[<&]/g)?.length ?? 0) > MOST_MARKS) throw refusal(400, 'error.request.too.large')
  // Pages compare and rewrite stored texts as strings, in the form that our editors write.
  return cutTowers(withoutSlashes(sanitizeHtml(html, OPTIONS)).replace(BLANK, '$1 >'))
}

/** Clean text that was stored long ago ends a line by `<br />`, where an editor writes `<br>`. */
export const withoutSlashes = (clean: string): string => clean.replace(ENDED, '$1>')

function keptValues(attributes: sanitizeHtml.Attributes): sanitizeHtml.Attributes {
  // One tag can have fifty thousand others, and each would take its time.
  const names = Object.keys(attributes).filter((name) => ATTRIBUTE_NAMES.has(name) || name.startsWith('data-'))
  const kept = names.map((name) => [name, keptValue(name, attributes[name]!)] as const)
  return Object.fromEntries(kept.filter((entry): entry is [string, string] => entry[1] !== undefined))
}

export const cleanRichTexts = (texts: readonly string[]): string[] => texts.map(cleanRichText)
