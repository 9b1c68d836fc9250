const BLOCKS = new Set(
  'p div h1 h2 h3 h4 h5 h6 blockquote pre ul ol li figure figcaption table caption tr td th br hr'.split(' '),
)
const UNSEEN = new Set(['script', 'style', 'template'])

/** The words that a reader of markup sees, with a space between those of neighbouring blocks. */
export function readWords(text: Element): string {
  const words: string[] = []
  let isNextBlock = false
  const read = (parent: Element) => {
    for (const node of parent.childNodes) {
      if (node instanceof Text && node.data) {
        // Only the end of the last piece: a search through all words so far would stop the page at a long text.
        if (isNextBlock && /\S$/.test(words.at(-1) ?? '')) words.push(' ')
        words.push(node.data)
        isNextBlock = false
      }
      if (!(node instanceof Element) || UNSEEN.has(node.localName)) continue
      isNextBlock ||= BLOCKS.has(node.localName)
      read(node)
      isNextBlock ||= BLOCKS.has(node.localName)
    }
  }
  read(text)
  return words.join('')
}
