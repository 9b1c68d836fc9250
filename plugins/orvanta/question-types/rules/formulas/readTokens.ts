import {
  APPLIED,
  BASE,
  FUNCTION,
  isFactorial,
  LOCAL_FUNCTION,
  LOWERED,
  RAISED,
  SIGNS,
  SPELLING,
} from '#foundation/formulas/signs.ts'
import { toAnsweredNumber } from '#foundation/locale/readNumber.ts'
import type { Reading } from './readFormula.ts'

export interface Token {
  is: 'number' | 'letter' | 'function' | 'fraction' | 'root' | 'sign'
  /** { and } hold what belongs together; the braces of a set are \{ and \}. */
  text: string
  /** It stands behind a blank. */
  hasGap: boolean
  /** A number that was written with a comma may be two. */
  hasComma: boolean
}

/** What may come next, the first that fits. */
const NEXT = new RegExp(
  [
    /(?<looks>(?:\s|~|\\[,;:! ]|\\(?:left|right)\.|\\(?:left|right|q?quad|displaystyle)(?![a-zA-Z]))+)/,
    /(?<words>\\(?:operatorname|mathrm|mathbb|mathit|text)\s*\{)/,
    /(?<fraction>\\[dt]?frac(?![a-zA-Z]))/,
    /(?<root>\\(?:sqrt|surd)(?![a-zA-Z])|sqrt|√)/,
    new RegExp(`(?<name>\\\\?(?:${FUNCTION})|(?:${LOCAL_FUNCTION})${APPLIED})`),
    new RegExp(`(?<raised>${RAISED}+)|(?<lowered>${LOWERED}+)`),
    /(?<part>[¼-¾⅐-⅞])/,
    new RegExp(`(?<spelling>${SPELLING})`),
    /\\[a-zA-Z]+|\\?./,
  ]
    .map(({ source }) => source)
    .join('|'),
  'uy',
)
const PLAIN_NUMBER = /\d+(?:[.,]\d+)*/y
const DIGITS = /\d+/y
const NUMBER = /[.,]?\d+(?:[.,' ]\d+){0,9}/y
/** Each comma parts it, to its end: 1,2,4,12 has no 4.12. */
const LIST = /\d+(?:,\d+){2,}(?!\d|\.\d)/y
const DATE = /(?:0?[1-9]|[12]\d|3[01])\.(?:0?[1-9]|1[0-2])\.(?:\d{4}|\d\d)?(?!\d)/y
/** 2.50 am Tag is a price. */
const TIME = /\d{1,2}[.:][0-5]\d(?= ?(?:Uhr|[ap]\.m|pm|am(?! \p{L}))(?!\p{L}))/iuy
const TIME_BEHIND = /\d{1,2}[.:][0-5]\d(?!\d)/y
const OCLOCK = /(?:^|\s)(?:kl\.?|klo|ore) ?$/i

/** Letters, and signs that are read like one. */
const LETTER = /^(?:[\p{L}\p{Sc}\p{M}∞∅∫∑∏∂∇]|\\[a-zA-Z])/u

/** The signs of a formula, whichever keys they were written with. Without the signs of a language, numbers stay as they are. */
export function readTokens(text: string, isLatex: boolean, { signs, dropsZeros }: Reading): Token[] {
  const tokens: Token[] = []
  /** Whether each open brace only holds a word. */
  const braces: boolean[] = []
  let at = 0
  let listEnd = 0
  let hasGap = false

  function take(pattern: RegExp): string {
    pattern.lastIndex = at
    const [found = ''] = pattern.exec(text) ?? []
    at += found.length
    return found
  }

  function add(is: Token['is'], sign = '', hasComma = false) {
    tokens.push({ is, text: sign, hasGap, hasComma })
    hasGap = false
  }

  function addInBraces(signs: string) {
    add('sign', '{')
    for (const one of signs.match(/\d+|./g) ?? []) add(/\d/.test(one) ? 'number' : one === 'n' ? 'letter' : 'sign', one)
    add('sign', '}')
  }

  function addNumber(): boolean {
    if (!/[\d.,]/.test(text.charAt(at))) return false
    const moment = signs ? takeMoment() : ''
    if (moment) {
      add('number', moment)
      return true
    }
    const start = at
    const written = signs && at >= listEnd ? take(NUMBER) : ''
    const number = written && toAnsweredNumber(written, signs)
    if (!number) at = start
    if (written && !number) [listEnd, at] = [start + take(LIST).length, start]
    const digits = dropZeros(number, start) || take(signs ? DIGITS : PLAIN_NUMBER)
    if (digits) add('number', digits, (written || digits).includes(','))
    return digits !== ''
  }

  /** 3.10. and 01.05.2026 as 3/10/ and 1/5/2026, and 7.30 Uhr as 7:30 Uhr. */
  function takeMoment(): string {
    const date = take(DATE)
    const time = date ? '' : take(TIME) || (OCLOCK.test(text.slice(0, at)) ? take(TIME_BEHIND) : '')
    return (date.replaceAll('.', '/') + time.replace('.', ':')).replace(/\d+/g, (digits) => String(Number(digits)))
  }

  /** Verse 5,30, version 3.10 and the end of 10.0.0.10 are no fractions, nor is the point (1,20). */
  function dropZeros(number: string, start: number): string {
    const isPlace = (isLatex ? /[([{]$/ : /[([{]$|\d\.$|[§\p{Ll}] ?$/u).test(text.slice(Math.max(0, start - 2), start))
    return dropsZeros && !isPlace ? number.replace(/(\.\d*?)0+$/, '$1').replace(/\.$/, '') : number
  }

  function addSign(sign: string) {
    if (!isLatex && /[{}]/.test(sign)) add('sign', `\\${sign}`)
    else if (sign === '}' && braces.pop()) return
    else if (LETTER.test(sign)) add('letter', sign.replace('\\', ''))
    else add('sign', /^\\[^{}]/.test(sign) ? sign.slice(1) : sign)
    if (isLatex && sign === '{') braces.push(false)
  }

  while (at < text.length) {
    if (addNumber()) continue
    NEXT.lastIndex = at
    const match = NEXT.exec(text)
    const sign = match?.[0] ?? text.charAt(at)
    const [found, groups = {}] = sign === '!=' && isFactorial(text, at) ? ['!'] : [sign, match?.groups]
    at += found.length
    if (groups.looks) hasGap = true
    else if (groups.words) braces.push(true)
    else if (groups.fraction) add('fraction')
    else if (groups.root) add('root')
    else if (groups.name) {
      add('function', groups.name.replace(/\\|\W$/, '').toLowerCase())
      const base = /^log$/i.test(groups.name) && take(BASE)
      if (base) {
        add('sign', '_')
        addInBraces(base)
      }
    } else if (groups.raised || groups.lowered) {
      add('sign', groups.raised ? '^' : '_')
      addInBraces(found.normalize('NFKC').replace('−', '-'))
    } else if (groups.part) {
      add('fraction')
      found.normalize('NFKC').split('⁄').forEach(addInBraces)
    } else addSign(SIGNS.get(found) ?? found)
  }
  return signs ? withCommas(tokens) : tokens
}

/** In a list without other commas, a semicolon is one. But it also ends a line of a program, and parts conditions. */
function withCommas(tokens: Token[]): Token[] {
  const isSign = (token: Token | undefined, pattern: RegExp) => token?.is === 'sign' && pattern.test(token.text)
  const first = tokens.findIndex((token) => isSign(token, /^;$/))
  const isList = !tokens.some((token, at) => isSign(token, at > first ? /^[,=<>≤≥≠]$/ : /^,$/))
  if (first < 0 || !isList || isSign(tokens.at(-1), /^;$/)) return tokens
  return tokens.map((token) => (isSign(token, /^;$/) ? { ...token, text: ',' } : token))
}
