import { boundFonts } from './boundFonts.ts'
import { boundSizes } from './boundSizes.ts'
import { breakLines } from './breakLines.ts'
import { endWords } from './endlessWords.ts'
import { flattenMarks } from './flattenMarks.ts'
import { FORMULA_CLASS } from './keptMarkup.ts'
import { boundedSpan, LayoutWork } from './LayoutWork.ts'
import { LineCount } from './LineCount.ts'
import { partDashes } from './partDashes.ts'
import { readWords } from './readWords.ts'

const SPANS = ['colspan', 'rowspan', 'span']
/** Attributes that are read, not drawn. Of the others, a page shows words: for a picture that can't be shown, within a blank. */
const UNDRAWN = /^(?:style|class|src|href|title|data-.*)$/

/**
 * Brings a text within what a page can lay out at once: where it asks for too much, only its words stay. Every way of
 * foreign HTML into a page leads through here, whenever it was stored. The width is that of its place, in pixels.
 */
export function keepShowable(holder: Element, width?: number): void {
  keepBounded(holder, width)
  partDashes(holder)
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
  for (const element of holder.querySelectorAll('*')) {
    for (const { name, value } of element.attributes) {
      const words = UNDRAWN.test(name) ? value : endWords(value)
      if (words !== value) element.setAttribute(name, words)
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

function boundSpans(element: Element): void {
  for (const name of SPANS) {
    const value = element.getAttribute(name)
    const bounded = value === null ? undefined : boundedSpan(value)
    if (bounded === undefined) element.removeAttribute(name)
    else if (bounded !== value) element.setAttribute(name, bounded)
  }
}
