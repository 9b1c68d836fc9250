/** No text nests deeper, and the time of cleaners and of browsers grows with the depth. */
const DEEPEST = 200
/** Elements and places in tables. A book of two hundred pages has fewer; a browser takes about half a second for them. */
export const MOST_PIECES = 20_000
/** A player of sounds is a small page of its own. */
const PIECES_OF_PLAYER = 50
/** Columns or rows that one cell may take. */
const WIDEST_SPAN = 100
/** Letters of a table that take as long as an element, in one column. The more columns there are, the narrower they get. */
const LETTERS_OF_PIECE = 50
/** Pixels that most texts have beside them. */
const USUAL_WIDTH = 600
const LEAST_WIDTH = 10
/** Characters of a formula that is drawn. The time that it takes grows faster than its length; this one takes 50 ms at most. */
export const LONGEST_FORMULA = 1000

const namesOf = (text: string) => new Set(text.split(/\s+/))
/**
 * What a browser opens anew in each of these blocks, where the paragraph around them has ended before its tag. So two hundred in a
 * thousand paragraphs may become two hundred thousand.
 */
const MARKS = namesOf('a b strong i em u s strike small code')
const BLOCKS = namesOf(`p div h1 h2 h3 h4 h5 h6 blockquote pre ul ol li figure figcaption hr
  table caption colgroup col thead tbody tfoot tr td th`)

interface Table {
  row: number
  columns: number
  /** Columns that are taken in the row at hand. */
  taken: number
  named: number
  /** Columns that cells of rows above take, by row. */
  reaching: number[]
  letters: number
}

/**
 * How much work a text is for the browser that shows it, read tag by tag. A few signs can ask for a table of millions of
 * places. The server refuses what is too much, and pages show the words alone.
 */
export class LayoutWork {
  private depth = 0
  /** Elements and places in tables, or what takes as long. */
  pieces = 0
  private readonly tables: Table[] = []
  private isTooDeep = false
  /** Those that are open. */
  private marks = 0
  /** How many times more lines a table takes than in a usual place. */
  private readonly narrowness: number

  /** A box on a card can be of any width. */
  constructor(width = USUAL_WIDTH) {
    this.narrowness = Math.max(1, USUAL_WIDTH / Math.max(width, LEAST_WIDTH))
  }

  get isTooMuch(): boolean {
    return this.isTooDeep || this.pieces > MOST_PIECES
  }

  open(tag: string, read: (attribute: string) => string | null | undefined): void {
    this.pieces += tag === 'audio' ? PIECES_OF_PLAYER : 1
    if (++this.depth > DEEPEST) this.isTooDeep = true
    if (MARKS.has(tag)) this.marks += 1
    if (BLOCKS.has(tag)) this.pieces += this.marks
    const spanOf = (attribute: string) => Number(boundedSpan(read(attribute) ?? '') ?? 1) || 1
    if (tag === 'table') this.tables.push({ row: 0, columns: 0, taken: 0, named: 0, reaching: [], letters: 0 })
    const table = this.tables.at(-1)
    if (!table) return
    if (tag === 'tr') table.taken = table.reaching[++table.row] ?? 0
    if (tag === 'col' || tag === 'colgroup') table.named += spanOf('span')
    if (tag === 'td' || tag === 'th') {
      const [columns, rows] = [spanOf('colspan'), spanOf('rowspan')]
      table.taken += columns
      for (let row = table.row + 1; row < table.row + rows; row++) {
        table.reaching[row] = (table.reaching[row] ?? 0) + columns
      }
    }
    table.columns = Math.max(table.columns, table.taken, table.named)
  }

  /** Nearly each of its signs becomes an element. */
  addFormula(source: string): void {
    if (source.length <= LONGEST_FORMULA) this.pieces += source.length
  }

  addText(text: string): void {
    for (const table of this.tables) table.letters += text.length
  }

  close(tag: string): void {
    this.depth -= 1
    if (MARKS.has(tag)) this.marks -= 1
    const table = tag === 'table' ? this.tables.pop() : undefined
    if (!table) return
    const lines = (table.letters * this.narrowness) / LETTERS_OF_PIECE
    this.pieces += (Math.max(1, table.row) + lines) * table.columns
  }
}

/** What stays of the number of columns or rows that a cell takes. */
export function boundedSpan(value: string): string | undefined {
  const span = Number.parseInt(value, 10)
  if (!(span >= 0)) return undefined
  return span > WIDEST_SPAN ? String(WIDEST_SPAN) : value
}
