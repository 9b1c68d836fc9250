import DOMPurify from 'dompurify'
import { partWords } from '../richText/endlessWords.ts'
import { keepDirections } from '../richText/keepDirections.ts'
import { keepSigns } from '../richText/keepSigns.ts'
import { KEPT_TAGS, keptInLine, keptValue, PROMPT_CLASS } from '../richText/keptMarkup.ts'
import { hasEmbeddedMath, renderEmbeddedMath } from './embeddedMath.ts'
import { parseHtml } from './parseHtml.ts'

// Where there is no page there are no hooks either.
if (DOMPurify.isSupported) {
  DOMPurify.addHook('uponSanitizeAttribute', (_, attribute) => {
    const value = keptValue(attribute.attrName, attribute.attrValue)
    if (value === undefined) attribute.keepAttr = false
    else attribute.attrValue = value
  })
  // Nothing else in a text takes input.
  DOMPurify.addHook('uponSanitizeElement', (node, { tagName }) => {
    if (tagName === 'input' && !(node as Element).classList.contains(PROMPT_CLASS)) (node as Element).remove()
  })
}

const KEPT = { ALLOWED_TAGS: KEPT_TAGS, ADD_ATTR: ['target'] }

export interface SanitizeOptions {
  /** It becomes a piece of the line around it. */
  inLine?: boolean
}

/** The one way of foreign HTML into the page. */
export const HtmlSanitizer = {
  /**
   * The HTML without anything that could run, leave its place or hold the page up; its links open beside the page. Its
   * formulas are drawn in place of their LaTeX, so the result is for showing only: never edit or store it.
   */
  sanitize(html: string | null | undefined, { inLine = false }: SanitizeOptions = {}): string {
    const holder = parseHtml(DOMPurify.sanitize(keepSigns(html ?? ''), KEPT))
    partWords(holder)
    keepDirections(holder)
    // Whatever their writer has named, none takes its reader away from what is half written here. Even "#a" is another route.
    for (const link of holder.querySelectorAll('a[href]')) {
      link.setAttribute('target', '_blank')
      link.setAttribute('rel', 'noopener noreferrer')
    }
    // The page goes on while the browser decodes them.
    for (const picture of holder.querySelectorAll('img')) picture.setAttribute('decoding', 'async')
    // Only a block can hold its content back, so within a line nothing has a size of its own.
    const styled = inLine ? [...holder.querySelectorAll('[style]')] : []
    for (const element of styled) element.setAttribute('style', keptInLine(element.getAttribute('style')!))
    return hasEmbeddedMath(holder) ? renderEmbeddedMath(holder) : holder.innerHTML
  },

  /** Foreign HTML as it may be stored: nothing in it runs, asks for input or styles the page around it. */
  clean: (html: string): string => DOMPurify.sanitize(html, { ...KEPT, FORBID_TAGS: ['input'] }),

  isHtmlString: (text: string): boolean => /<[\s\S]*>/.test(text),
}
