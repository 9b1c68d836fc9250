import DOMPurify from 'dompurify'
import { hasEmbeddedMath, renderEmbeddedMath } from './embeddedMath.ts'
import { parseHtml } from './parseHtml.ts'

/** The one way of foreign HTML into the page. */
export const HtmlSanitizer = {
  /**
   * The HTML without anything that could run; links may still open beside the lesson. Its formulas are drawn in place
   * of their LaTeX, so the result is for showing only: never edit or store it.
   */
  sanitize(html: string | null | undefined): string {
    const safe = DOMPurify.sanitize(html ?? '', { ADD_ATTR: ['target'] })
    const holder = parseHtml(safe)
    return hasEmbeddedMath(holder) ? renderEmbeddedMath(holder) : safe
  },

  /** Foreign HTML as it may be stored: nothing in it runs, asks for input or styles the page around it. */
  clean: (html: string): string => DOMPurify.sanitize(html, { FORBID_TAGS: ['style', 'form', 'input', 'button'] }),

  /** The words of the HTML alone. */
  text: (html: string): string => parseHtml(html).textContent ?? '',

  isHtmlString: (text: string): boolean => /<[\s\S]*>/.test(text),
}
