/**
 * Letters of one paragraph: some ten pages. A browser breaks a paragraph into lines at once, and may need a time that grows
 * with the square of its length.
 */
const LONGEST = 20_000
/** Letters of a text that is laid out whole, in a tenth of a second: fifty pages. */
const LONGEST_AT_ONCE = 100_000

const PARAGRAPHS = 'p, h1, h2, h3, h4, h5, h6, pre'
const BLOCKS = `${PARAGRAPHS}, div, blockquote, ul, ol, li, figure, figcaption, table, caption, tr, td, th, hr`

/**
 * Parts a paragraph without end into several, which a page lays out one by one as they come near. In a text that is as long
 * as a book this goes for every paragraph. No word is lost. A narrow text has shorter parts, each of them still longer than
 * what a card can show at that width.
 */
export function breakLines(text: Element, narrowness = 1): void {
  const length = text.textContent.length * narrowness
  if (length > LONGEST) breakWithin(text, length > LONGEST_AT_ONCE ? 0 : LONGEST / narrowness, LONGEST / narrowness)
}

/** Of a text that holds more letters than `least`, no part gets more than `longest`. */
function breakWithin(parent: Element, least: number, longest: number): void {
  if (parent.textContent.length <= least) return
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
}

const isBlock = (node: Node) => node instanceof Element && (node.matches(BLOCKS) || node.querySelector(BLOCKS) !== null)

const lengthOf = (nodes: Node[]) => nodes.reduce((length, node) => length + (node.textContent?.trim().length ?? 0), 0)

function breakLine(parent: Element, line: ChildNode[], next: ChildNode | undefined, longest: number): void {
  const isParagraph = parent.matches(PARAGRAPHS)
  if (isParagraph && parent.textContent.length <= longest) {
    layOutNear(parent as HTMLElement, longest)
    return
  }
  const range = parent.ownerDocument.createRange()
  range.setStartBefore(line[0]!)
  const takePiece = () => {
    // Bold words and links that the end goes through are there on both sides.
    const content = range.extractContents()
    const piece = isParagraph ? (parent.cloneNode() as HTMLElement) : parent.ownerDocument.createElement('p')
    piece.append(content)
    layOutNear(piece, longest)
    if (isParagraph) return parent.before(piece)
    range.insertNode(piece)
    range.setStartAfter(piece)
  }
  let length = 0
  for (const text of line.flatMap((node) => cutTexts(node, longest))) {
    if (length > 0 && length + text.length > longest) {
      range.setEndBefore(text)
      takePiece()
      length = 0
    }
    length += text.length
  }
  if (next) range.setEndBefore(next)
  else range.setEnd(parent, parent.childNodes.length)
  takePiece()
  if (isParagraph) parent.remove()
}

function layOutNear(piece: HTMLElement, longest: number): void {
  piece.classList.add('ov-long-part')
  const narrowness = LONGEST / longest
  piece.style.setProperty('--ov-letters', String(Math.round(piece.textContent.length * narrowness)))
}

/** The texts within a node, the longer ones in several pieces. */
function cutTexts(node: ChildNode, longest: number): Text[] {
  if (!(node instanceof Text)) return [...node.childNodes].flatMap((child) => cutTexts(child, longest))
  if (node.length <= longest) return [node]
  const pieces = cutText(node.data, longest).map((piece) => node.ownerDocument.createTextNode(piece))
  node.replaceWith(...pieces)
  return pieces
}

/** A text as it is, or in pieces for several paragraphs. Each goes to the end of a sentence, or at least of a word. */
export function cutText(text: string, longest = LONGEST): string[] {
  const pieces: string[] = []
  let start = 0
  while (text.length - start > longest) {
    const piece = text.slice(start, start + longest)
    const end = [piece.lastIndexOf('. ') + 2, piece.lastIndexOf(' ') + 1].find((place) => place > longest / 2)
    // A sign of two halves stays whole.
    pieces.push(piece.slice(0, end ?? (/[\ud800-\udbff]$/.test(piece) ? -1 : undefined)))
    start += pieces.at(-1)!.length
  }
  return [...pieces, text.slice(start)]
}
