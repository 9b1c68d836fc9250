import { boundFonts } from './boundFonts.ts'
import { boundSizes } from './boundSizes.ts'
import { breakLines } from './breakLines.ts'
import { flattenMarks } from './flattenMarks.ts'
import { FORMULA_CLASS } from './keptMarkup.ts'
import { boundedSpan, LayoutWork } from './LayoutWork.ts'
import { LineCount } from './LineCount.ts'
import { readWords } from './readWords.ts'

const SPANS = ['colspan', 'rowspan', 'span']
/** What a browser draws of an attribute: the words of a blank, and those for a picture that can't be shown. */
const DRAWN = ['alt', 'value', 'placeholder']
/** Letters of such, which may have to do with the room of one. */
const LONGEST_DRAWN = 500
const DASHED = ['dashed', 'dotted'].map((line) => `[style*="${line}" i]`).join()

/**
 * Brings a text within what a page can lay out at once: where it asks for too much, only its words stay. Every way of
 * foreign HTML into a page leads through here, whenever it was stored. The width is that of its place, in pixels.
 */
export function keepShowable(holder: Element, width?: number): void {
  keepBounded(holder, width)
  for (const table of holder.querySelectorAll('table')) partDashes(table)
  flattenMarks(holder)
  boundFonts(holder)
  boundSizes(holder)
  breakLines(holder, new LineCount(holder, { width }))
}

/**
 * The same for an editor. It lays out all of a text in any case, and saves the paragraphs that it was given, so neither large
 * letters nor line ends part them.
 */
export function keepEditable(holder: Element): void {
  keepBounded(holder)
  breakLines(holder, new LineCount(holder, { byLetters: true }))
}

function keepBounded(holder: Element, width?: number): void {
  for (const element of holder.querySelectorAll(SPANS.map((name) => `[${name}]`).join())) boundSpans(element)
  for (const element of holder.querySelectorAll('img, input')) {
    for (const name of DRAWN) {
      const words = element.getAttribute(name) ?? ''
      if (words.length > LONGEST_DRAWN) element.setAttribute(name, words.slice(0, LONGEST_DRAWN))
    }
  }
  // The words of an empty editor, which only its page names.
  for (const element of holder.querySelectorAll('[data-placeholder]')) element.removeAttribute('data-placeholder')
  const work = new LayoutWork(width)
  measure(holder, work)
  if (work.isTooMuch) holder.textContent = readWords(holder)
}

function measure(parent: Element, work: LayoutWork): void {
  for (const child of parent.childNodes) {
    if (work.isTooMuch) return
    if (!(child instanceof Element)) {
      work.addText(child.textContent ?? '')
      continue
    }
    const element = child
    const tag = element.localName
    work.open(tag, (name) => element.getAttribute(name))
    if (element.classList.contains(FORMULA_CLASS)) work.addFormula(element.textContent ?? '')
    measure(element, work)
    work.close(tag)
  }
}

/**
 * Lines that cells share are drawn dash by dash, also where nobody sees them: a short text with a table of a thousand screens'
 * width would stop the page. Those of each cell's own aren't.
 */
function partDashes(table: HTMLTableElement): void {
  if (!table.matches(DASHED) && !table.querySelector(DASHED)) return
  table.style.borderCollapse = 'separate'
  table.style.borderSpacing = '0'
}

function boundSpans(element: Element): void {
  for (const name of SPANS) {
    const value = element.getAttribute(name)
    const bounded = value === null ? undefined : boundedSpan(value)
    if (bounded === undefined) element.removeAttribute(name)
    else if (bounded !== value) element.setAttribute(name, bounded)
  }
}
