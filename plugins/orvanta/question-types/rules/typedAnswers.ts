import type { QuestionOption } from '#assessment/model/Question.ts'
import { joinLines } from '#foundation/formulas/joinLines.ts'
import { APPLIED, LETTER_NAME, LOCAL_FUNCTION } from '#foundation/formulas/signs.ts'
import { isSameInLatin } from '#foundation/locale/isSameInLatin.ts'
import { linkWords } from '#foundation/locale/linkWords.ts'
import { type NumberSigns, numberSigns } from '#foundation/locale/numberSigns.ts'
import { readStoredNumber } from '#foundation/locale/readNumber.ts'
import type { Links } from './formulas/findSolutions.ts'
import type { Index } from './formulas/lowerIndices.ts'
import { LONGEST, type Reading, readFormula } from './formulas/readFormula.ts'
import { simplify } from './formulas/simplify.ts'
import { toSmall, writeFormula } from './formulas/writeFormula.ts'
import { plainText } from './plainText.ts'

/** How the student's language and the teacher's write numbers. */
export interface Signs {
  typed: NumberSigns
  accepted: NumberSigns
  links: Links
  /** Of the student's page. */
  language?: string
}

/** Of a student's page and a teacher's; the language of the one stands in for that of the other. */
export const signsOf = (typed?: string, accepted = typed): Signs => ({
  language: typed,
  typed: numberSigns(typed),
  accepted: numberSigns(accepted),
  links: { and: linkWords('conjunction', typed, accepted), or: linkWords('disjunction', typed, accepted) },
})

/** Both are in the stored form. */
export function isWithinTolerance(typed: string, { optionText, tolerance }: QuestionOption): boolean {
  const [given, accepted] = [readStoredNumber(typed), readStoredNumber(plainText(optionText))]
  if (given === undefined || accepted === undefined) return false
  const allowed = Math.abs(tolerance || 0)
  // Decimal fractions aren't exact: 0.4 - 0.3 is a little more than 0.1.
  const slack = allowed && 2 * Number.EPSILON * Math.max(Math.abs(given), Math.abs(accepted), allowed)
  return Math.abs(given - accepted) <= allowed + slack
}

/** The same in whatever spelling; nothing is calculated. Both are rich text. */
export const isSameFormula = (typed: string, { optionText }: QuestionOption, signs: Signs): boolean =>
  isSameInLatin(withPowers(typed), withPowers(optionText), (one, other) =>
    isSameNotation(one, other, signs, (text, same) => text === same),
  )

/** Phones set one after two blanks. */
export const withoutFullStop = (text: string) => text.replace(/([\p{L}\p{N})])[.．。]$/u, '$1')

/** The editor stores one power as two where a part of it is italic. */
const SEAM = /<\/(sup|sub)>(?:<\/?(?:strong|em|ins|del|span)\b[^<>]*>)*<\1>/g

/** Rich text as plain text, in which small signs stay small, and equations on lines of their own stay apart. */
export function withPowers(html?: string | null): string {
  const raised = (html ?? '')
    .replace(SEAM, '')
    .replace(/<(sup|sub)>([^<]*)<\/\1>/g, (_, kind: string, signs: string) => {
      const place = kind === 'sup' ? '^' : '_'
      if (/^\d*[+\u2212-]?$/.test(signs)) return toSmall(place, signs)
      return /[\p{L}\p{N}+\u2212-]/u.test(signs) ? `${place}(${signs})` : signs
    })
    // The field writes xᵃb and e²x without braces, by which a plain text may mean something else.
    .replace(/<span class="mathquill-embedded-latex">[^<]*/g, (latex) => latex.replace(/\^(\w)(?=[a-z])/gi, '^{$1}'))
  const lines = raised.split(/<\/p>|<br[^<>]*>/).map(plainText)
  return joinLines(lines.filter(Boolean).join('\n'))
}

/** Whose second and third power are units, too, with the sp of sp³. */
const LENGTH = '[kdcmµμ]?m|ft|in|[кдсм]?м|sp'
const UNIT = `${LENGTH}|min|m?mol|m?s|h|k?[gJNWV]|[LlKAC]|Pa|мин|моль|м?с|ч|к?г|к?Дж|к?Вт|[НВАКл]`

/** What a function is taken of: a number, a letter, a bracket and the like, also behind the square of sin² x. */
const ARGUMENT = `(?:²|\\^[({]?2[)}]?)?(?: |\\\\ )?(?:[\\d(√]|\\p{L}{1,2}(?!\\p{L})|\\\\(?:left|frac|sqrt)|${LETTER_NAME})`
const LOCAL_CALL = `(?:${LOCAL_FUNCTION})(?=${ARGUMENT})`

/** What may be meant by a text besides what it says. */
const MEANINGS: [written: RegExp, meant: string][] = [
  // By x^ab and e^2x, all of it may be raised. But 3x^2y is never meant so.
  [/(e\^(?=\W?\d)|\^(?=\W?\p{L}))([-+−]?(?:\d[\d.,]*|\p{L}[²³]?)(?:\p{L}[²³]?(?:\^\d+)?)+)/gu, '$1($2)'],
  // 3.10^8, µ.FN and g.mol-1, but not math.pi nor 1. Mai
  [/((?:^|\P{L})\p{L}?)(?: ?\. ?(?=10[\^⁰¹²³⁴-⁹⁻])|( ?)\.\2(?=\p{L}{2,3}(?!\p{L})))/gu, '$1*'],
  // 50 s-1, 9.81 ms-2 and min-1 alone, but not 2m-1 nor A-1
  [
    new RegExp(`((?:^(?![ac]\\b)|[ .*·]|\\d(?=\\p{L}{2})|${UNIT})(?:${UNIT})) ?[-\u2212](?=[1-3](?!\\d))`, 'giu'),
    '$1^-',
  ],
  // By sen and tg, a function, while in v = tg they are factors.
  [new RegExp(LOCAL_CALL, 'gu'), `$&${APPLIED}`],
  // 2e-->Cu, but not ATP-->ADP
  [/(\d|(?:^|\P{L})\p{L}{1,2})-->/gu, '$1- ->'],
  // The half-life T½
  [/(t)½/gi, '$1_(1/2)'],
]

/** What a number on the line may mean, unless it is the index of an x₂ or m₂. So each is tried alone, too. */
const NUMBERS: typeof MEANINGS = [
  // 3x4 and 2³x3²
  [/(\d[)}⁰¹²³⁴-⁹⁻]*)\s*x(?=\s*\d)/gi, '$1*'],
  // 20 m2, 9.81 m/s2 and the Km2 of a phone, but not A=s2
  [new RegExp(`((?:^|[\\d.*·/({},;] ?|[^+−-] |kg|N)(?:${LENGTH})|(?:/|\\}\\{)[sс]) ?([23])(?!\\d)`, 'giu'), '$1^($2)'],
  // But beside m/s2, the m2 of F = m2*a may be a mass.
  [/((?:^|[^\d\p{L} ] ?)m)\^\(([23])\)/giu, '$1$2'],
]

/** As it is written, and as it may be meant. The x of F = m x a is a times where the other text has none. */
function meaningsOf(written: string, other: string): string[] {
  const withTimes = /x/i.test(other) ? written : written.replace(/([\p{L}\d)²³]) x (?=[\p{L}\d(])/giu, '$1*')
  // Beside ADP + P_i, Pi is no π.
  const text = /p_\W?i/i.test(other) ? withTimes.replace(/((?:^|[^\p{L}.])p)i(?!\p{L})/giu, '$1 i') : withTimes
  const meant = MEANINGS.reduce((from, row) => from.replace(...row), text)
  return NUMBERS.reduce(
    (texts, row) => [...new Set([...texts, ...texts.map((one) => one.replace(...row))])],
    [text, meant],
  )
}

/** Too much for two spellings of the same: 1/2 is three times as long as ½. The commands of a formula field are longer still. */
export function differInLength(one: string, other: string): boolean {
  const isFar = (lengths: number[], slack: number, times: number) =>
    Math.max(...lengths) > slack + times * Math.min(...lengths)
  const lengthsOf = (...texts: string[]) => texts.map(({ length }) => length)
  const withoutCommands = [one, other].map((text) => text.replace(/\\[a-z]+/gi, ''))
  return isFar(lengthsOf(one, other), 200, 8) || isFar(lengthsOf(...withoutCommands), 30, 4)
}

/**
 * A text that reads the same is the same, whatever its numbers would mean in another language. 0.50 will do for 0.5; but who
 * accepts 0.50 may have asked for two decimals.
 */
export function isSameNotation(
  typed: string,
  accepted: string,
  signs: Signs,
  isSame: (one: string, other: string) => boolean,
): boolean {
  if (typed.length > LONGEST) return typed === accepted
  if (differInLength(typed, accepted)) return false
  const written = withoutNumbers(typed, accepted)
  const [texts, keys] = [meaningsOf(written, accepted), meaningsOf(accepted, written)]
  const always = { links: signs.links, indices: findIndices(written, accepted) }
  const fits = (given: Reading, wanted: Reading) => {
    const models = keys.map((text) => toLine(text, { ...wanted, ...always }))
    return texts.some((text) => {
      const line = toLine(text, { ...given, ...always })
      return models.some((model) => isSame(putOnLine(line, model), putOnLine(model, line)))
    })
  }
  const readings = [{ signs: signs.typed }, { signs: signs.typed, dropsZeros: true }]
  return fits({}, {}) || readings.some((reading) => fits(reading, { signs: signs.accepted }))
}

/** Who accepts x = 2 or x = 3 has called none of them the first: x₁ = 2, x₂ = 3 is the same. */
function withoutNumbers(typed: string, accepted: string): string {
  const [, unknown] = /(?:^|\P{L})(\p{L})\s?=.*\P{L}\1\s?=/u.exec(accepted) ?? []
  return unknown ? typed.replace(new RegExp(`(${unknown})(?:_?\\d|_\\{\\d\\}|[₀-₉])(?=\\s?=)`, 'g'), '$1') : typed
}

/** An index behind its letter, number or bracket. But a_{n+1} has to be typed as one, as an+1 is a_n + 1. */
const INDEX = /(log(?=_)|\d+|[\p{L}∫)\]])([₀-₉]+|_\p{L}\d*|_\d[\d.,]*|_\((?!\p{L}+[-+])[^()]*\))/gu
/** One that can't be a factor on the line, as the a of m_a can. */
const CLEAR_INDEX =
  /(K(?=_\p{L})|^\p{L}(?=_\p{L}=)|(?:\d+|[\p{L}∫)\]])(?=[₀-₉]|_\(\p{L}{3,}\)))([₀-₉]+|_\p{L}|_\(\p{L}+\))/gu

/** What the key lowers, and what was clearly typed small. The longest come first, as E_k1 begins with E_k. */
function findIndices(typed: string, key: string): Index[] {
  if (!/[_₀-₉]/.test(typed + key)) return []
  const found = [...toLine(key).matchAll(INDEX), ...toLine(typed).matchAll(CLEAR_INDEX)]
  const indices = found.map(([, base = '', index = '']): [string, Index] => {
    const line = (base + index.replace(/[_()]/g, '').normalize('NFKC')).toLowerCase()
    return [line, { line, base: base.length }]
  })
  return [...new Map(indices).values()].sort((one, other) => other.line.length - one.line.length)
}

/** Those of Fe³⁺, SO₄²⁻ and ¹⁴C, which few find on their keyboard. On the line, that of 3x² would be a factor. */
const SMALL = /[⁰¹²³⁴-⁹]*[⁺⁻](?![⁰¹²³⁴-⁹])|[₀-₉]+(?=[⁰¹²³⁴-⁹]+[⁺⁻])|(?:^|[^\p{L}\p{N})\]⁺⁻])[⁰¹²³⁴-⁹]+(?=[A-Z])/gu

/** Sets them on the line where the other text has them there. */
const putOnLine = (text: string, model: string): string =>
  text.replace(SMALL, (small, at: number) => {
    const onLine = small.normalize('NFKC').replace('−', '-')
    return model.startsWith(onLine, at) ? onLine : small
  })

function toLine(text: string, reading?: Reading): string {
  try {
    return withoutFullStop(writeFormula(simplify(readFormula(text, reading))))
  } catch {
    // Whatever is typed gets a mark. What can't be read is compared as it is.
    return text
  }
}
