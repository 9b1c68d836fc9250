import { lang } from '../locale/lang.ts'
import { readWords } from '../richText/readWords.ts'
import { hasEmbeddedMath, renderEmbeddedMath } from './embeddedMath.ts'
import { HtmlSanitizer } from './HtmlSanitizer.ts'
import { parseHtml } from './parseHtml.ts'

export const TextUtils = {
  hasEmbeddedMath,
  renderEmbeddedMath,

  /** The text that a reader of the HTML sees. */
  get: (html: string): string => readWords(parseHtml(html)),

  /** One line for a preview: HTML with formulas keeps its first element as safe HTML, any other becomes text. */
  getPlainText(html?: string | null): string {
    if (!html) return ''
    const holder = parseHtml(html)
    const first = holder.firstElementChild
    if (first && [...holder.children].some(hasEmbeddedMath)) return HtmlSanitizer.sanitize(first.innerHTML)
    const text = TextUtils.get(html)
    return !text.trim() && holder.querySelector('img') ? lang.core.utils.media : text
  },

  getIncrementCopy,
}

/** The name for the next copy: "Plan copy", "Plan copy 1", "Plan copy 2". A long one is cut in front of the word. */
function getIncrementCopy(name: string, word: string, maximum?: number): string {
  const found = name.lastIndexOf(word)
  const rest = name.slice(found + word.length).trim()
  const count = rest === '' ? 0 : Number.parseInt(rest, 10)
  const isCopy = found >= 0 && !Number.isNaN(count)
  const suffix = isCopy ? `${word} ${count + 1}` : word
  const copy = isCopy ? name.slice(0, found) + suffix : `${name} ${word}`
  if (!maximum || copy.length <= maximum) return copy
  return `${copy.slice(0, Math.max(0, maximum - suffix.length - 4))}... ${suffix}`
}
