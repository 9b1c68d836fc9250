/**
 * Letters of one paragraph: some ten pages. A browser breaks a paragraph into lines at once, and may need a time that grows
 * with the square of its length.
 */
const LONGEST = 20_000

const PARAGRAPHS = 'p, h1, h2, h3, h4, h5, h6, pre'
const BLOCKS = `${PARAGRAPHS}, div, blockquote, ul, ol, li, figure, figcaption, table, caption, tr, td, th, hr`

/** Parts a paragraph without end into several, which a page lays out one by one as they come near. No word is lost. */
export function breakLines(parent: Element): void {
  if (parent.textContent.length <= LONGEST) return
  let line: ChildNode[] = []
  for (const child of [...parent.childNodes, undefined]) {
    if (child && !isBlock(child)) {
      line.push(child)
      continue
    }
    if (lengthOf(line) > LONGEST) breakLine(parent, line, child)
    line = []
    if (child) breakLines(child as Element)
  }
}

const isBlock = (node: Node) => node instanceof Element && (node.matches(BLOCKS) || node.querySelector(BLOCKS) !== null)

const lengthOf = (nodes: Node[]) => nodes.reduce((length, node) => length + (node.textContent?.length ?? 0), 0)

function breakLine(parent: Element, line: ChildNode[], next: ChildNode | undefined): void {
  const isParagraph = parent.matches(PARAGRAPHS)
  const range = parent.ownerDocument.createRange()
  range.setStartBefore(line[0]!)
  const takePiece = () => {
    // Bold words and links that the end goes through are there on both sides.
    const content = range.extractContents()
    const piece = isParagraph ? (parent.cloneNode() as Element) : parent.ownerDocument.createElement('p')
    piece.append(content)
    piece.classList.add('ov-long-part')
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
