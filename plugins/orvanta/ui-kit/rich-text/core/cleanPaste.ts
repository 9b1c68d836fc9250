import { Fragment, type ResolvedPos, Slice } from 'prosemirror-model'
import { FORMULA_CLASS } from '#foundation/richText/keptMarkup.ts'
import { isGrey } from '#foundation/utils/isGrey.ts'
import { parseHtml } from '#foundation/utils/parseHtml.ts'
import { readColor } from '#foundation/utils/readColor.ts'
import { type Css, readCss, writeCss } from './css.ts'
import { prepareElement } from './prepareElement.ts'
import { readMathML } from './readMathML.ts'
import { schema } from './schema.ts'

const EMPHASIS = ['font-weight', 'font-style', 'text-decoration', 'vertical-align']
/** Of the lines of a poem and the indents of a program. */
const KEEPS_SPACES = /white-space[\w-]*\s*:\s*(?:pre|break)/i
const FORMULA_HOLDER = `[class*="${FORMULA_CLASS}"]`

/** Of `color` and `background`: pages write in tinged greys, while a highlighter may be pale. */
const TINGES = { color: 45, background: 20 }

/** What a paste from another program keeps: paragraphs, lists, tables, emphasis, links and formulas. */
export function cleanPaste(html: string, { keepsPictures = false, keepsColors = false } = {}): string {
  // Copied in one of our editors.
  if (html.includes('data-pm-slice')) return html
  const root = parsePaste(html)
  makeLists(root)
  for (const element of root.querySelectorAll('audio, video, meta, link')) element.remove()
  if (!keepsPictures) for (const picture of root.querySelectorAll('img')) picture.remove()
  for (const heading of root.querySelectorAll('h1, h2, h3, h4, h5, h6')) {
    const paragraph = root.ownerDocument.createElement('p')
    paragraph.appendChild(root.ownerDocument.createElement('strong')).append(...heading.childNodes)
    heading.replaceWith(paragraph)
  }
  for (const element of root.querySelectorAll('[style], [align], font[color]')) {
    const kept = { ...readCss(element, EMPHASIS), ...(keepsColors && readLook(element)) }
    if (KEEPS_SPACES.test(element.getAttribute('style') ?? '')) kept['white-space'] = 'pre-wrap'
    element.setAttribute('style', writeCss(kept))
  }
  return prepareElement(root).innerHTML
}

/** The colours and the side that a writer has chosen. Browsers write black, white and grey on all that is copied. */
function readLook(element: Element): Css {
  const css = readCss(element, ['color', 'background', 'background-color', 'text-align'])
  const chosen = (text: string | null | undefined, tinge: number) => {
    const color = readColor(text ?? '')
    return color && color.a > 0 && !isGrey(color, tinge) ? color.toRGBHexString() : ''
  }
  const isInLine = element.matches('span, font, mark, b, strong, i, em, u')
  const side = css['text-align'] ?? element.getAttribute('align') ?? ''
  return {
    color: element.closest('a') ? '' : chosen(css.color ?? element.getAttribute('color'), TINGES.color),
    'background-color': isInLine ? chosen(css['background-color'] ?? css.background, TINGES.background) : '',
    'text-align': /^(center|right)$/.test(side) && !element.closest('li') ? side : '',
  }
}

/**
 * Whether a paste had pictures that didn't come along. Many programs add a picture of the text that was copied, so one
 * beside a text doesn't count.
 */
export function leavesPictures(data: DataTransfer | null, hasText: boolean): boolean {
  const html = data?.getData('text/html') ?? ''
  if (html.includes('data-pm-slice')) return false
  if (parsePaste(html).querySelector('img')) return true
  return !hasText && [...(data?.files ?? [])].some(({ type }) => type.startsWith('image/'))
}

/** Plain text: a paragraph for each line, the empty ones too. */
export function readLines(text: string, $context: ResolvedPos): Slice {
  const lines = text.split(/\r\n?|\n/)
  const marks = $context.marks()
  const paragraphs = lines.map((line) => schema.nodes.paragraph!.create(null, line ? schema.text(line, marks) : null))
  return new Slice(Fragment.from(paragraphs), 1, 1)
}

/** What a word processor keeps of its formulas for itself, before their pictures for all others. */
const OWN_FORMULA =
  /<!--\[if gte msEquation \d+\]>(.*?)<!\[endif\]-->(?:<!\[if !msEquation\]>.*?<\/span><!\[endif\]>)?/gis

/** Web pages show a formula as MathML, mostly with its LaTeX as a note, and beside it a copy for the eyes alone. */
function parsePaste(html: string): Element {
  const shown = html.replace(OWN_FORMULA, (_, formula) => formula.replace(/<(m:\w+)([^>]*)\/>/g, '<$1$2></$1>'))
  const root = parseHtml(shown)
  for (const math of root.querySelectorAll('math, m\\:omath')) {
    const note = math.querySelector('annotation[encoding$="tex" i]')?.textContent || math.getAttribute('alttext')
    const latex = note || readMathML(math)
    if (!latex || math.closest(FORMULA_HOLDER)) continue
    for (const copy of math.parentElement?.parentElement?.querySelectorAll(':scope > [aria-hidden="true"]') ?? [])
      copy.remove()
    const formula = root.ownerDocument.createElement('span')
    formula.className = FORMULA_CLASS
    formula.textContent = latex.trim().replace(/^\{\\(?:display|text)style\s*(.*)\}$/s, '$1')
    math.replaceWith(formula)
  }
  return root
}

/** Some word processors write a list as paragraphs that name their level and spell out their bullet. */
function makeLists(root: Element): void {
  for (const paragraph of root.querySelectorAll('p[style*="mso-list"]')) {
    const level = Number(/level(\d)/.exec(paragraph.getAttribute('style')!)?.[1] ?? 0)
    if (level === 0) continue
    const bullet = paragraph.querySelector('[style*="mso-list"]')
    const sign = bullet?.textContent ?? ''
    // A letter alone is a bullet in a font of signs.
    const tag = /\p{N}|\p{L}[.)]/u.test(sign) ? 'ol' : 'ul'
    bullet?.remove()
    const newList = () => {
      const list = root.ownerDocument.createElement(tag)
      const number = Number(/(\d+)\D*$/.exec(sign)?.[1])
      // It goes on behind other paragraphs.
      if (number > 1) list.setAttribute('start', String(number))
      return list
    }
    let list = paragraph.previousElementSibling
    if (!list?.matches(level === 1 ? tag : 'ul, ol')) {
      list = newList()
      paragraph.before(list)
    }
    for (let depth = 1; depth < level && list.lastElementChild; depth++) {
      const item: Element = list.lastElementChild
      list = item.lastElementChild?.matches('ul, ol') ? item.lastElementChild : item.appendChild(newList())
    }
    list.appendChild(root.ownerDocument.createElement('li')).append(paragraph)
  }
}
