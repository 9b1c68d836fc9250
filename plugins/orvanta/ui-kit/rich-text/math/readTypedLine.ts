import {
  BASE,
  DRAWN_PAIR,
  DRAWN_WORD,
  FUNCTION,
  isFactorial,
  LOWERED,
  RAISED,
  SIGNS,
} from '#foundation/formulas/signs.ts'
import { numberSigns, partLists } from '#foundation/locale/numberSigns.ts'
import { DECIMAL_COMMA, nameOf } from './FORMULA_KEYS.ts'

interface TypedLine {
  latex: string
  /** In how many parts its end stands, such as a power below a stroke. The next sign may go on with them. */
  depth: number
}

interface Item {
  latex: string
  /** What a stroke takes above itself begins behind the last joint, such as a plus. */
  is?: 'joint' | 'bracket'
  /** Of a bracket. */
  inside?: string
}

/** Where a command or a root takes what follows it. */
export const PLACE = '\\placeholder{}'

/** Stand for a sign that counts as a letter, and for one that has a place. */
const [LETTER, ROOT] = ['\uE000', '√']

const CALLED = new RegExp(FUNCTION, 'y')
/** Names that are written as one sign once they are typed out, unless they belong to a longer word. */
const WORD = new RegExp(`sqrt|Delta (?=\\p{L})|${DRAWN_WORD}`, 'uy')
const PAIR = new RegExp(`^(?:${DRAWN_PAIR})`)
const BLANK = / +/y
const NUMBER = /\d+(?:[.,]\d+)*/y
const LETTERS = /[a-z]+/iy
/** Of an ion, which only what follows tells from a plus. */
const CHARGE = /\d+[+-](?![\p{L}\d\uE000([])/uy
const ION = /(?:[A-Z][a-z]?(?:_?\d+)?|\])\^$/
const JOINT = /[\p{Sm}\p{Pd}*·:;,&]/u

type Beginning = 'number' | 'word' | 'bracket'

/** What a part goes on with, by the sign that opened it and by what it begins with. */
const GOES_ON: Record<string, Record<Beginning, RegExp>> = {
  '^': { number: /\^/y, word: /[\p{L}\d\uE000^_]/uy, bracket: /\^/y },
  _: { number: /_/y, word: /[\p{L}\d\uE000_]/uy, bracket: /_/y },
  [ROOT]: { number: /[\^_!'°]/y, word: /[\p{L}\d\uE000^_!'°]/uy, bracket: /(?!)/y },
  '/': { number: /[\^_!'°]/y, word: /[\p{L}\d\uE000^_!'°(]/uy, bracket: /[\^_!'°]/y },
}

const CLOSING: Record<string, string> = { '(': ')', '[': ']', '{': '}' }
/** Signs that LaTeX reads as something else. */
const SPELLED: Record<string, string> = {
  [ROOT]: `\\sqrt${PLACE}`,
  '*': '\\cdot ',
  '~': '\\sim ',
  '\\': '\\backslash ',
  '[': '\\lbrack ',
  ']': '\\rbrack ',
  '{': '\\lbrace ',
  '}': '\\rbrace ',
}
const spell = (sign: string) => SPELLED[sign] ?? sign.replace(/^[#$%&]$/, '\\$&')

/** Writes what was typed on one line as the formula that is meant. The LaTeX of a key or a command is one of the signs. */
export function readTypedLine(typed: readonly string[]): TypedLine {
  const signs = spellSmall(typed)
  const text = partLists(signs.map(kindOf).join(''), numberSigns(), ';')
  let at = 0
  let depth = 0

  function take(pattern: RegExp): string {
    pattern.lastIndex = at
    const [found] = pattern.exec(text) ?? ['']
    at += found.length
    return found
  }

  function isNext(pattern: RegExp): boolean {
    pattern.lastIndex = at
    return pattern.test(text)
  }

  const isBehind = (pattern: RegExp) => pattern.test(text.slice(Math.max(0, at - 8), at))

  function readRow(isEnd: () => boolean): string {
    const items: Item[] = []
    while (at < text.length && !isEnd()) {
      const isNumber = isBehind(/\d$/)
      const blank = take(BLANK)
      // 3 1/2, 10 m/s
      if (isNumber && blank.endsWith(' ') && isNext(/[\p{L}\d\uE000]/uy)) items.push({ latex: '', is: 'joint' })
      else if (!blank) items.push(take(/\//y) ? readFraction(items) : readItem())
    }
    return join(items)
  }

  function readFraction(items: Item[]): Item {
    take(BLANK)
    const start = items.findLastIndex(({ is }) => is === 'joint')
    return { latex: `\\frac{${withoutBracket(items.splice(start + 1)) || PLACE}}{${readPart('/')}}` }
  }

  function readItem(): Item {
    const name = take(CALLED).toLowerCase()
    if (name) return readFunction(name)
    const word = take(WORD).trim()
    if (word === 'sqrt') return { latex: fill(spell(ROOT)) }
    if (word) return { latex: `\\${word} ` }
    if (isBehind(/\p{L} $/u) && take(/in /y)) return { latex: '\\in ', is: 'joint' }
    // The blanks of x=2 or x=3 stay; in Spanish, the word is an o.
    const link = isBehind(/ $/) && take(/\p{L}{2,} (?=-?[\p{L}\d\uE000])|\p{L} (?=\p{L}[_\d]* ?[=<>≤≥])/uy)
    if (link) return { latex: `\\ ${link.trim()}\\ `, is: 'joint' }
    const [pair] = PAIR.exec(signs.slice(at, at + 3).join('')) ?? []
    if (pair && !(pair === '!=' && isFactorial(text, at))) {
      at += pair.length
      return { latex: SIGNS.get(pair)!, is: 'joint' }
    }
    const number = take(NUMBER)
    // Without the gap that follows the comma of a list.
    if (number) return { latex: numberSigns().decimal === ',' ? number.replaceAll(',', DECIMAL_COMMA) : number }
    const strokes = take(/'+/y)
    if (strokes) return { latex: `^{${'\\prime'.repeat(strokes.length)}}` }
    const letters = take(LETTERS)
    return letters ? { latex: letters } : readSign()
  }

  function readSign(): Item {
    const isClosing = endsInterval()
    const kind = text.charAt(at)
    const sign = signs[at++]!
    if (/[\^_]/.test(kind)) return { latex: `${sign}{${readPart(sign)}}` }
    if (kind === '|') {
      const inside = readRow(() => isNext(/[|)\]}]/y))
      return { latex: `|${inside}${take(/\|/y)}`, is: 'bracket' }
    }
    if (CLOSING[kind] && !isClosing) return readBracket(kind)
    const latex = sign === ']' ? sign : spell(sign)
    return kind === ROOT ? { latex: fill(latex) } : { latex, is: JOINT.test(kind) ? 'joint' : undefined }
  }

  const fill = (latex: string) => latex.replace(PLACE, () => `{${readPart(ROOT)}}`)

  function readFunction(name: string): Item {
    const base = name === 'log' && take(BASE)
    let latex = base ? `\\log_{${base}}` : `\\${name}`
    while (isNext(/[\^_]/y)) latex += readSign().latex
    take(BLANK)
    if (isNext(/\(/y)) return { latex: latex + readSign().latex, is: 'bracket' }
    // Nobody divides the sine of π: in sin π/6, it is that of the fraction.
    return { latex: `${latex} `, is: isNext(/\d*(?:pi|π) *\//y) ? 'joint' : undefined }
  }

  function readBracket(open: string): Item {
    depth++
    const inside = readRow(() => isNext(/[)\]}]/y) || endsInterval())
    const isOpen = at === text.length
    if (!isOpen) depth--
    const close = isOpen ? CLOSING[open]! : text.charAt(at++)
    return {
      latex: `\\left${spell(open)}${inside || (isOpen ? PLACE : '')}\\right${spell(close)}`,
      is: 'bracket',
      inside: isOpen || open === '[' ? undefined : inside,
    }
  }

  /** With the last bracket of ]0;1[ or [0;1[. */
  function endsInterval(): boolean {
    if (!isNext(/\[/y)) return false
    const parts = text.slice(0, at).split(/[[\]]/)
    return parts.length % 2 === 0 && /.[;,]/.test(parts.at(-1)!)
  }

  /** What a sign such as that of a power takes: a number, letters or a bracket. */
  function readPart(opener: string): string {
    depth++
    take(BLANK)
    const sign = (isBehind(ION) && take(CHARGE)) || take(/[+-]/y)
    const operand = readOperand(opener)
    const isOpen = at === text.length
    if (!isOpen) depth--
    // The fourth derivative isn't a power.
    const isDerivative = opener === '^' && operand[0]?.inside?.length === 1
    return sign + (sign || isDerivative ? join(operand) : withoutBracket(operand)) || (isOpen ? PLACE : '')
  }

  function readOperand(opener: string): Item[] {
    const items: Item[] = []
    let beginning: Beginning = isNext(/\d/y) ? 'number' : 'word'
    for (let next = /[\p{L}\d\uE000√([{|]/uy; isNext(next); next = GOES_ON[opener]![beginning]) {
      items.push(readItem())
      if (items.at(-1)!.is === 'bracket') beginning = 'bracket'
    }
    return items
  }

  return { latex: readRow(() => false), depth }
}

export const canBeRaised = (last?: string) => last !== undefined && /[\p{L}\d\uE000)\]}|!'°]/u.test(kindOf(last))

const join = (items: Item[]) => items.map(({ latex }) => latex).join('')

/** Who types (x+1)/(2x) or a_{n+1} sees by the stroke and the height what belongs together. */
const withoutBracket = (items: Item[]) => (items.length === 1 && items[0]!.inside) || join(items)

/** As one sign, so that both have the same places. */
function kindOf(sign: string): string {
  if (sign.includes(PLACE)) return ROOT
  if (/^\\pi\b/.test(sign)) return 'π'
  const name = sign.length > 1 ? nameOf(sign) : sign
  // The keypad's / and its blank stand there as they are.
  if (sign.length > 1 && /^[/*]?$/.test(name)) return ':'
  // Some are signs of reckoning by their kind, and still stand for a thing; and \R isn't R.
  return name.length > 1 || /[∂∆∇∞]/.test(name) || /^\\[A-Z]/.test(sign) ? LETTER : name
}

/** Some keyboards have keys for ² and ³, and pasted texts have more of them. */
function spellSmall(typed: readonly string[]): string[] {
  return typed.flatMap((sign, at) => {
    const place = placeOf(sign)
    // Behind log₂, the 8 is no part of the index.
    if (!place) return placeOf(typed[at - 1]) && /\d/.test(sign) ? [' ', sign] : sign
    const onLine = sign.normalize('NFKC').replace('−', '-')
    return placeOf(typed[at - 1]) === place ? onLine : [place, onLine]
  })
}

const [IS_RAISED, IS_LOWERED] = [RAISED, LOWERED].map((signs) => new RegExp(`^${signs}$`)) as [RegExp, RegExp]
const placeOf = (sign = '') => (IS_RAISED.test(sign) ? '^' : IS_LOWERED.test(sign) ? '_' : '')
