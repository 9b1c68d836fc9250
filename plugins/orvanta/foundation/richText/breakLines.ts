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
 * as a book this goes for every paragraph. No word is lost.
 */
export function breakLines(text: Element): void {
  const { length } = text.textContent
  if (length > LONGEST) breakWithin(text, length > LONGEST_AT_ONCE ? 0 : LONGEST)
}

function breakWithin(parent: Element, longest: number): void {
  if (parent.textContent.length <= longest) return
  let line: ChildNode[] = []
  for (const child of [...parent.childNodes, undefined]) {
    if (child && !isBlock(child)) {
      line.push(child)
      continue
    }
    if (lengthOf(line) > longest) breakLine(parent, line, child)
    line = []
    // The columns of a table go by what is in them.
    if (child) breakWithin(child as Element, (child as Element).matches('table') ? LONGEST : longest)
  }
}

const isBlock = (node: Node) => node instanceof Element && (node.matches(BLOCKS) || node.querySelector(BLOCKS) !== null)

const lengthOf = (nodes: Node[]) => nodes.reduce((length, node) => length + (node.textContent?.trim().length ?? 0), 0)

function breakLine(parent: Element, line: ChildNode[], next: ChildNode | undefined): void {
  const isParagraph = parent.matches(PARAGRAPHS)
  if (isParagraph && parent.textContent.length <= LONGEST) {
    layOutNear(parent as HTMLElement)
    return
  }
  const range = parent.ownerDocument.createRange()
  range.setStartBefore(line[0]!)
  const takePiece = () => {
    // Bold words and links that the end goes through are there on both sides.
    const content = range.extractContents()
    const piece = isParagraph ? (parent.cloneNode() as HTMLElement) : parent.ownerDocument.createElement('p')
    piece.append(content)
    layOutNear(piece)
    if (isParagraph) return parent.before(piece)
    range.insertNode(piece)
    range.setStartAfter(piece)
  }
  let length = 0
  for (const text of line.flatMap(cutTexts)) {
    if (length > 0 && length + text.length > LONGEST) {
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

function layOutNear(piece: HTMLElement): void {
  piece.classList.add('ov-long-part')
  piece.style.setProperty('--ov-letters', String(piece.textContent.length))
}

/** The texts within a node, the longer ones in several pieces. */
function cutTexts(node: ChildNode): Text[] {
  if (!(node instanceof Text)) return [...node.childNodes].flatMap(cutTexts)
  if (node.length <= LONGEST) return [node]
  const pieces = cutText(node.data).map((piece) => node.ownerDocument.createTextNode(piece))
  node.replaceWith(...pieces)
  return pieces
}

/** A text as it is, or in pieces for several paragraphs. Each goes to the end of a sentence, or at least of a word. */
export function cutText(text: string): string[] {
  const pieces: string[] = []
  let start = 0
  while (text.length - start > LONGEST) {
    const piece = text.slice(start, start + LONGEST)
    const end = [piece.lastIndexOf('. ') + 2, piece.lastIndexOf(' ') + 1].find((place) => place > LONGEST / 2)
    // A sign of two halves stays whole.
    pieces.push(piece.slice(0, end ?? (/[\ud800-\udbff]$/.test(piece) ? -1 : undefined)))
    start += pieces.at(-1)!.length
  }
  return [...pieces, text.slice(start)]
}
