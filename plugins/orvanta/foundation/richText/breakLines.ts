import { FORMULA_CLASS } from './keptMarkup.ts'
import { LONGEST_FORMULA } from './LayoutWork.ts'

/**
 * Letters of one paragraph: some ten pages. A browser breaks a paragraph into lines at once, and may need a time that grows
 * with the square of its length.
 */
const LONGEST = 20_000
/** Letters of a text that is laid out whole, in a tenth of a second: fifty pages. */
const LONGEST_AT_ONCE = 100_000
/** A short line takes as much room as a full one. */
const LETTERS_OF_LINE = 75
/** Letters of tags that all parts together may repeat, as each has the elements around its words. */
const MOST_REPEATED = 1_000_000
/** An element takes as long as so many of them. */
const LETTERS_OF_ELEMENT = 50

const PARAGRAPHS = 'p, h1, h2, h3, h4, h5, h6, pre'
const BLOCKS = `${PARAGRAPHS}, div, blockquote, ul, ol, li, figure, figcaption, table, caption, tr, td, th, hr`

/**
 * Parts a paragraph without end into several, which a page lays out one by one as they come near. In a text that is as long
 * as a book, the other paragraphs are laid out so too, some pages at a time. No word is lost. A narrow text has shorter
 * parts, each of them still longer than what a card can show at that width. Of one whose parts would repeat too many
 * elements, only the words stay.
 */
export function breakLines(text: Element, narrowness = 1): void {
  const length = text.textContent.length * narrowness
  if (length <= LONGEST) return
  const longest = LONGEST / narrowness
  if (countRepeated(text, longest) > MOST_REPEATED) text.replaceChildren(text.textContent)
  breakWithin(text, length > LONGEST_AT_ONCE ? 0 : longest, longest)
}

function countRepeated(text: Element, longest: number): number {
  let repeated = 0
  const countLetters = (parent: Element): number => {
    let letters = parent.localName === 'br' ? 1 : 0
    for (const child of parent.childNodes) {
      if (child instanceof Element) letters += countLetters(child)
      else letters += child.textContent?.length ?? 0
    }
    const attributes = Array.from(parent.attributes, ({ value }) => value.length)
    const size = attributes.reduce((sum, length) => sum + length, LETTERS_OF_ELEMENT)
    repeated += Math.floor(letters / longest) * size
    return letters
  }
  countLetters(text)
  return repeated
}

/** Of a text that holds more letters than `least`, no part gets more than `longest`. */
function breakWithin(parent: Element, least: number, longest: number): void {
  const { length } = parent.textContent
  if (length <= least || (length <= longest && parent.matches(PARAGRAPHS))) return
  let line: ChildNode[] = []
  for (const child of [...parent.childNodes, undefined]) {
    if (child && !isBlock(child)) {
      line.push(child)
      continue
    }
    if (lengthOf(line) > least) breakLine(parent, line, child, longest)
    line = []
    // The columns of a table go by what is in them.
    if (child) breakWithin(child as Element, (child as Element).matches('table') ? longest : least, longest)
  }
  if (least === 0) gatherParagraphs(parent, longest)
}

/** Neighbours are laid out together, as a text may go on beside a picture of the paragraph above. */
function gatherParagraphs(parent: Element, longest: number): void {
  let part: HTMLElement | undefined
  let letters = 0
  for (const child of [...parent.childNodes]) {
    if (child instanceof Text && !child.data.trim()) continue
    if (!(child instanceof Element) || !child.matches(PARAGRAPHS) || child.matches('.ov-long-part')) {
      part = undefined
      continue
    }
    const added = child.textContent.length + (LETTERS_OF_LINE * longest) / LONGEST
    if (!part || letters + added > longest) {
      part = parent.ownerDocument.createElement('div')
      child.before(part)
      letters = 0
    }
    letters += added
    part.append(child)
    layOutNear(part, letters, longest)
  }
}

const isBlock = (node: Node) => node instanceof Element && (node.matches(BLOCKS) || node.querySelector(BLOCKS) !== null)

const lengthOf = (nodes: Node[]) => nodes.reduce((length, node) => length + (node.textContent?.trim().length ?? 0), 0)

function breakLine(parent: Element, line: ChildNode[], next: ChildNode | undefined, longest: number): void {
  const isParagraph = parent.matches(PARAGRAPHS)
  const range = parent.ownerDocument.createRange()
  range.setStartBefore(line[0]!)
  const takePiece = () => {
    // Bold words and links that the end goes through are there on both sides.
    const content = range.extractContents()
    const piece = isParagraph ? (parent.cloneNode() as HTMLElement) : parent.ownerDocument.createElement('p')
    piece.append(content)
    layOutNear(piece, piece.textContent.length, longest)
    if (isParagraph) return parent.before(piece)
    range.insertNode(piece)
    range.setStartAfter(piece)
  }
  for (const end of endsWithin(line, longest)) {
    range.setEndAfter(outermostAt(end, parent))
    takePiece()
  }
  if (next) range.setEndBefore(next)
  else range.setEnd(parent, parent.childNodes.length)
  takePiece()
  if (isParagraph) parent.remove()
}

function layOutNear(part: HTMLElement, letters: number, longest: number): void {
  part.classList.add('ov-long-part')
  part.style.setProperty('--ov-letters', String(Math.round((letters * LONGEST) / longest)))
}

/** The last nodes of all parts but the last one. Texts that go on are cut there. */
function endsWithin(line: ChildNode[], longest: number): ChildNode[] {
  const nodes = line.flatMap(wordsWithin)
  const lengths = cutText(nodes.map(readWords).join(''), longest).map((piece) => piece.length)
  let missing = lengths.shift()!
  return nodes.flatMap((node) => {
    const { length } = readWords(node)
    const places: number[] = []
    let start = 0
    while (lengths.length > 0 && start + missing <= length) {
      start += missing
      places.push(start)
      missing = lengths.shift()!
    }
    missing -= length - start
    return cutNode(node, places)
  })
}

/** The pieces of a text that end at these places. What isn't text stays whole. */
function cutNode(node: ChildNode, places: number[]): ChildNode[] {
  if (places.length === 0) return []
  if (!(node instanceof Text)) return [node]
  const pieces = [0, ...places].map((start, index) => node.data.slice(start, places[index])).filter(Boolean)
  const texts = pieces.map((piece) => node.ownerDocument.createTextNode(piece))
  node.replaceWith(...texts)
  return texts.slice(0, places.length)
}

/** Texts, breaks, pictures and formulas: what a line consists of. */
function wordsWithin(node: ChildNode): ChildNode[] {
  const isFormula = node instanceof Element && node.classList.contains(FORMULA_CLASS)
  const isWhole = !node.hasChildNodes() || (isFormula && node.textContent.length <= LONGEST_FORMULA)
  return isWhole ? [node] : [...node.childNodes].flatMap(wordsWithin)
}

function readWords(node: ChildNode): string {
  if (node instanceof Text) return node.parentElement?.closest('pre') ? node.data : node.data.replace(/[\n\r\t]/g, ' ')
  return node.nodeName === 'BR' ? '\n' : '_'.repeat(node.textContent?.length ?? 0)
}

function outermostAt(end: ChildNode, parent: Element): Node {
  let node: Node = end
  while (!node.nextSibling && node.parentNode && node.parentNode !== parent) node = node.parentNode
  return node
}

/** A text as it is, or in pieces for several paragraphs. Each goes to the end of a line or sentence, or at least of a word. */
export function cutText(text: string, longest = LONGEST): string[] {
  const pieces: string[] = []
  let start = 0
  while (text.length - start > longest) {
    const piece = text.slice(start, start + longest)
    const end = ['\n', '. ', ' ']
      .map((sign) => piece.lastIndexOf(sign) + sign.length)
      .find((place) => place > longest / 2)
    // A sign of two halves stays whole.
    pieces.push(piece.slice(0, end ?? (/[\ud800-\udbff]$/.test(piece) ? -1 : undefined)))
    start += pieces.at(-1)!.length
  }
  return [...pieces, text.slice(start)]
}
