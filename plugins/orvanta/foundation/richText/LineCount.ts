import { lettersOfEndlessWords } from './endlessWords.ts'

/** Pixels that most texts have beside them, and of their letters. */
const USUAL_WIDTH = 600
const USUAL_SIZE = 16
const LEAST_WIDTH = 10
/** Letters in a line of that width. */
const LETTERS_OF_LINE = 75
const INDENTS: Record<string, number> = { ul: 1.6 * USUAL_SIZE, ol: 1.6 * USUAL_SIZE, blockquote: 15 }
/** Signs as wide as a sentence: an Arabic blessing, and some of cuneiform. */
const WIDE_SIGNS = /[\ufdfd\u{12000}-\u{1254f}]/gu
const LETTERS_OF_WIDE_SIGN = 30
/** How many times longer a letter takes in an endless word. An editor, which saves the parts of a text, has longer ones. */
const SLOWNESS = { shown: 30, edited: 10 }
const CELLS = new Set(['td', 'th'])
/** Each may have a line of its own. */
const OF_A_LINE = new Set('br img input audio hr p li pre h1 h2 h3 h4 h5 h6 td th'.split(' '))

const PIXELS: Record<string, number> = { px: 1, pt: 4 / 3, pc: 16, in: 96, cm: 38, mm: 3.8, q: 1, rem: USUAL_SIZE }
const SIDES = [
  ...['margin-left', 'margin-right', 'margin-inline-start', 'padding-left', 'padding-right'],
  ...['border-left-width', 'border-right-width'],
]

interface Place {
  width: number
  /** Of its letters. */
  size: number
  /** Whether it shows the line ends of its text. */
  keepsEnds: boolean
}

export interface PlaceOfText {
  /** Pixels, as a card's large letters have a wide place. */
  width?: number | undefined
  /** Whether only the letters count, wherever they stand. */
  byLetters?: boolean
}

/**
 * How many lines a text and all within it take: the work of a browser grows with them. Margins, lists and quotes within each
 * other, large letters and wide signs leave less room for each.
 */
export class LineCount {
  private readonly lines = new Map<Node, number>()
  /** What a letter of each text takes. */
  private readonly shares = new Map<Node, number>()
  private readonly withEnds = new Set<Node>()
  private readonly width: number
  readonly byLetters: boolean

  constructor(text: Element, { width = USUAL_WIDTH, byLetters = false }: PlaceOfText = {}) {
    this.width = width
    this.byLetters = byLetters
    this.countAgain(text)
  }

  of(...nodes: Node[]): number {
    return nodes.reduce((sum, node) => sum + (this.lines.get(node) ?? 0), 0)
  }

  ofSign(sign: string, node: Node): number {
    if (sign === '\n') return this.byLetters ? 0 : 1
    const letters = sign >= '\ufdfd' || sign.length > 1 ? lettersOf(sign) : 1
    return letters * (this.shares.get(node) ?? this.of(node))
  }

  /** The letters of a text, with its line ends where it shows them. One sign stands for anything else. */
  signsOf(node: Node): string {
    if (node instanceof Text) return this.withEnds.has(node) ? node.data : node.data.replace(/[\n\r\t]/g, ' ')
    return node.nodeName === 'BR' ? '\n' : '_'
  }

  countAgain(text: Element): void {
    this.count(text, { width: this.width, size: USUAL_SIZE, keepsEnds: false })
  }

  private count(node: Node, place: Place): number {
    const lines = node instanceof HTMLElement ? this.countWithin(node, place) : this.countLetters(node, place)
    this.lines.set(node, lines)
    return lines
  }

  private countWithin(element: HTMLElement, around: Place): number {
    const place = placeWithin(element, around)
    let lines = 0
    for (const child of element.childNodes) lines += this.count(child, place)
    if (this.byLetters) return lines
    // So may a word with wide margins.
    const least = OF_A_LINE.has(element.localName) ? 1 : 1 - place.width / around.width
    return Math.max(least, lines)
  }

  private countLetters(node: Node, { width, size, keepsEnds }: Place): number {
    const text = node.textContent ?? ''
    const room = Math.max((width * USUAL_SIZE) / size, LEAST_WIDTH)
    const narrowness = Math.max(1, this.byLetters ? 1 : USUAL_WIDTH / room)
    const share = (narrowness * slownessOf(text, this.byLetters ? SLOWNESS.edited : SLOWNESS.shown)) / LETTERS_OF_LINE
    this.shares.set(node, share)
    if (keepsEnds) this.withEnds.add(node)
    else if (!/[^ \n\r\t]/.test(text)) return 0
    return lettersOf(text) * share + (keepsEnds && !this.byLetters ? text.split('\n').length - 1 : 0)
  }
}

const lettersOf = (text: string) => text.length + (text.match(WIDE_SIGNS)?.length ?? 0) * LETTERS_OF_WIDE_SIGN

/** How many times longer its letters take than those of usual words. */
function slownessOf(text: string, slowness: number): number {
  const letters = lettersOfEndlessWords(text)
  return letters === 0 ? 1 : 1 + (letters / text.length) * (slowness - 1)
}

function placeWithin(element: HTMLElement, around: Place): Place {
  const { localName } = element
  const columns = CELLS.has(localName) ? element.parentElement!.childElementCount : 1
  const inner = around.width / columns - (INDENTS[localName] ?? 0)
  const keepsEnds = around.keepsEnds || localName === 'pre'
  if (!element.hasAttribute('style')) {
    if (inner === around.width && keepsEnds === around.keepsEnds) return around
    return { width: Math.max(1, inner), size: around.size, keepsEnds }
  }
  const { style } = element
  const read = (name: string, whole: number, size: number) => pixelsOf(style.getPropertyValue(name), whole, size)
  const size = read('font-size', around.size, around.size) ?? around.size
  const widthOf = (name: string) => read(name, around.width, size)
  const width = inner - SIDES.reduce((sum, side) => sum + (widthOf(side) ?? 0), 0)
  return {
    width: Math.max(1, Math.min(width, widthOf('width') ?? width, widthOf('max-width') ?? width)),
    size,
    keepsEnds: keepsEnds || /pre|break/.test(style.whiteSpace),
  }
}

function pixelsOf(value: string, whole: number, size: number): number | undefined {
  const [, number, unit = ''] = /^([\d.]+(?:e[+-]?\d+)?)([a-z]+|%)?$/i.exec(value) ?? []
  if (number === undefined) return undefined
  if (unit === '%') return (Number(number) / 100) * whole
  return Number(number) * (PIXELS[unit.toLowerCase()] ?? size)
}
