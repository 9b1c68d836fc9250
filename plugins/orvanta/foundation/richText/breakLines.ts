import { FORMULA_CLASS } from './keptMarkup.ts'
import { LONGEST_FORMULA } from './LayoutWork.ts'
import type { LineCount } from './LineCount.ts'
import { readWords } from './readWords.ts'

/**
 * Lines that are laid out together: some ten pages. A browser breaks a paragraph into lines at once, and may need a time that
 * grows with the square of its length.
 */
const MOST_LINES = 270
/** Of a part in a narrow column. Thousands of parts would take longer than their lines. */
const LEAST_LINES = 30
/** Letters of tags that all parts together may repeat, as each has the elements around its words. */
const MOST_REPEATED = 1_000_000
/** An element takes as long as so many of them. */
const LETTERS_OF_ELEMENT = 50
/** Of a text without places. */
const LONGEST = 20_000

const PARAGRAPHS = 'p, h1, h2, h3, h4, h5, h6, pre'
const BLOCKS = `${PARAGRAPHS}, div, blockquote, ul, ol, li, figure, figcaption, table, caption, tr, td, th, hr`

interface Measure {
  count: LineCount
  /** Lines of a part. */
  most: number
}

/**
 * Has a page lay a long text out some pages at a time, as they come near. A paragraph without end becomes several; a text that
 * is counted by its letters keeps all others. No word is lost. Of a text whose parts would repeat too many elements, only
 * the words stay.
 */
export function breakLines(text: Element, count: LineCount): void {
  if (count.of(text) <= MOST_LINES) return
  if (countRepeated(text, count) > MOST_REPEATED) {
    text.textContent = readWords(text)
    count.countAgain(text)
  }
  breakWithin(text, { count, most: MOST_LINES })
}

function countRepeated(text: Element, count: LineCount): number {
  return [text, ...text.querySelectorAll('*')].reduce((sum, element) => {
    const parts = Math.floor(count.of(element) / MOST_LINES)
    if (parts === 0) return sum
    const attributes = Array.from(element.attributes, ({ value }) => value.length)
    return sum + parts * attributes.reduce((size, length) => size + length, LETTERS_OF_ELEMENT)
  }, 0)
}

function breakWithin(parent: Element, measure: Measure): void {
  const { count, most } = measure
  const parts = new Parts(most, () => parent.ownerDocument.createElement('div'))
  for (const run of runsOf(parent)) {
    const lines = count.of(...run)
    if (lines <= most) {
      if (!count.byLetters) parts.add(run, lines)
      continue
    }
    parts.end()
    const [first] = run as [Element]
    if (!isBlock(first)) breakLine(parent, run, measure)
    else if (!count.byLetters && first.matches('ul, ol')) breakList(first, measure)
    else if (!count.byLetters && first.matches('table')) breakTable(first as HTMLTableElement, measure)
    else breakWithin(first, measure)
  }
}

/** Several lists that go on counting. */
function breakList(list: Element, measure: Measure): void {
  let number = Number(list.getAttribute('start') ?? 1)
  const createList = () => {
    // What isn't laid out counts for itself, so the number that a list begins with must stand within it.
    const part = list.ownerDocument.createElement('div')
    const piece = part.appendChild(list.cloneNode() as HTMLElement)
    if (number > 1) piece.setAttribute('start', String(number))
    return part
  }
  const parts = new Parts(measure.most, createList, list)
  for (const item of [...list.children]) {
    const lines = measure.count.of(item)
    parts.add([item], lines)
    if (item.localName === 'li') number++
    if (lines > measure.most) breakWithin(item, measure)
  }
  list.remove()
}

/** Several tables with the columns of the first row. Cells that reach into others' rows stay with them. */
function breakTable(table: HTMLTableElement, { count, most }: Measure): void {
  const rows = [...table.rows].filter((row) => row.closest('table') === table)
  const cells = [...(rows[0]?.cells ?? [])]
  const columns = cells.reduce((sum, { colSpan }) => sum + colSpan, 0)
  const heads = [...table.querySelectorAll(':scope > :is(colgroup, col)')]
  let reach = 0
  const createTable = () => {
    const part = table.ownerDocument.createElement('div')
    const piece = part.appendChild(table.cloneNode() as HTMLTableElement)
    piece.style.tableLayout = 'fixed'
    // The lines between the rows lie over each other.
    piece.style.marginBlock = reach > 0 ? '-1px 0' : '0'
    piece.append(...(heads.length > 0 ? heads : cells.map(columnOf)).map((head) => head.cloneNode(true)))
    return part
  }
  const parts = new Parts(most, createTable, table)
  rows.forEach((row, index) => {
    const lines = count.of(row)
    const inRow = [...row.cells]
    const mostOfCell = Math.max(LEAST_LINES, most / inRow.length)
    for (const cell of lines > most ? inRow : []) {
      if (count.of(cell) > mostOfCell) breakWithin(cell, { count, most: mostOfCell })
    }
    parts.add([row], lines, { height: lines / Math.max(1, columns), isBound: index < reach })
    reach = Math.max(reach, ...inRow.map(({ rowSpan }) => index + rowSpan))
  })
  if (table.caption) table.before(...table.caption.childNodes)
  table.remove()
}

function columnOf(cell: HTMLTableCellElement): Element {
  const column = cell.ownerDocument.createElement('col')
  column.span = cell.colSpan
  column.style.width =
    cell.style.width || (cell.width && `${Number.parseFloat(cell.width)}${cell.width.endsWith('%') ? '%' : 'px'}`)
  return column
}

/** Neighbours are laid out together, as a text may go on beside a picture of the paragraph above. */
class Parts {
  private readonly most: number
  private readonly create: () => HTMLElement
  private readonly place: ChildNode | undefined
  private part: HTMLElement | undefined
  private holder: Element | undefined
  private lines = 0
  private height = 0

  /** They stand before `place`, or where their content stood. */
  constructor(most: number, create: () => HTMLElement, place?: ChildNode) {
    this.most = most
    this.create = create
    this.place = place
  }

  /** What is bound to the content before it stays with that. */
  add(run: ChildNode[], lines: number, { height = lines, isBound = false } = {}): void {
    if (!this.part || (!isBound && this.lines + lines > this.most)) {
      this.part = this.create()
      this.holder = this.part.querySelector('table, ul, ol') ?? this.part
      this.lines = 0
      this.height = 0
      const place = this.place ?? run[0]!
      place.before(this.part)
    }
    this.lines += lines
    this.height += height
    this.holder!.append(...run)
    layOutNear(this.part, this.height)
  }

  end(): void {
    this.part = undefined
  }
}

/** What follows each other in a text: blocks, and the lines between them. */
function runsOf(parent: Element): ChildNode[][] {
  const runs: ChildNode[][] = []
  let isLine = false
  for (const child of parent.childNodes) {
    if (isLine && !isBlock(child)) runs.at(-1)!.push(child)
    else runs.push([child])
    isLine = !isBlock(child)
  }
  return runs
}

const isBlock = (node: Node) => node instanceof Element && (node.matches(BLOCKS) || node.querySelector(BLOCKS) !== null)

function breakLine(parent: Element, line: ChildNode[], measure: Measure): void {
  const isParagraph = parent.matches(PARAGRAPHS) && line.length === parent.childNodes.length
  const next = line.at(-1)!.nextSibling
  const range = parent.ownerDocument.createRange()
  range.setStartBefore(line[0]!)
  let left = measure.count.of(...line)
  const takePiece = () => {
    // Bold words and links that the end goes through are there on both sides.
    const content = range.extractContents()
    const piece = isParagraph ? (parent.cloneNode() as HTMLElement) : parent.ownerDocument.createElement('p')
    piece.append(content)
    layOutNear(piece, Math.min(measure.most, left))
    left -= measure.most
    if (isParagraph) return parent.before(piece)
    range.insertNode(piece)
    range.setStartAfter(piece)
  }
  for (const end of endsWithin(line, measure)) {
    range.setEndAfter(outermostAt(end, parent))
    takePiece()
  }
  if (next) range.setEndBefore(next)
  else range.setEnd(parent, parent.childNodes.length)
  takePiece()
  if (isParagraph) parent.remove()
}

function layOutNear(part: HTMLElement, lines: number): void {
  part.classList.add('ov-long-part')
  part.style.setProperty('--ov-lines', String(Math.max(0, Math.round(lines))))
}

/** The last nodes of all parts but the last one. Texts that go on are cut there. */
function endsWithin(line: ChildNode[], measure: Measure): ChildNode[] {
  const nodes = line.flatMap(wordsWithin)
  const lengths = cutSigns(nodes, measure).map((piece) => piece.length)
  let missing = lengths.shift()!
  return nodes.flatMap((node) => {
    const { length } = measure.count.signsOf(node)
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

/** The signs of all nodes together, in pieces of as many lines as a part has. */
function cutSigns(nodes: ChildNode[], { count, most }: Measure): string[] {
  /** The lines up to each sign. */
  const ends = [0]
  let lines = 0
  const text = nodes.map((node) => {
    const signs = count.signsOf(node)
    for (const sign of signs) {
      lines += count.ofSign(sign, node)
      // Some have two halves.
      for (let half = 0; half < sign.length; half++) ends.push(lines)
    }
    return signs
  })
  return cutText(text.join(''), (start) => {
    let end = start + 1
    while (end < ends.length && ends[end]! - ends[start]! <= most) end++
    return end - 1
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

function outermostAt(end: ChildNode, parent: Element): Node {
  let node: Node = end
  while (!node.nextSibling && node.parentNode && node.parentNode !== parent) node = node.parentNode
  return node
}

/**
 * A text as it is, or in pieces for several paragraphs. Each goes to the end of a line or sentence, or at least of a word.
 * `reach` tells how far one may go that begins at a place.
 */
export function cutText(text: string, reach = (start: number) => start + LONGEST): string[] {
  const pieces: string[] = []
  let start = 0
  for (let limit = reach(0); limit < text.length; limit = reach(start)) {
    const piece = text.slice(start, Math.max(limit, start + 2))
    const ends = [endOfLine(text, start, piece.length), piece.lastIndexOf('. ') + 2, piece.lastIndexOf(' ') + 1]
    const end = ends.find((place) => place > piece.length / 2)
    // A sign of two halves stays whole.
    pieces.push(piece.slice(0, end ?? (/[\ud800-\udbff]$/.test(piece) ? -1 : undefined)))
    start += pieces.at(-1)!.length
  }
  return [...pieces, text.slice(start)]
}

/** HTML drops an empty line at the beginning of a program text, so none may come next. */
function endOfLine(text: string, start: number, length: number): number {
  let end = start + length
  while (end > start && (text[end - 1] !== '\n' || text[end] === '\n')) end--
  return end - start
}
