import { FUNCTION, LETTER_NAME } from '#foundation/formulas/signs.ts'
import { withoutHollows } from '#foundation/formulas/withoutHollows.ts'
import { latinSigns } from '#foundation/locale/latinSigns.ts'
import { type NumberSigns, partLists, UNKNOWN_SIGNS } from '#foundation/locale/numberSigns.ts'

type Row = [typed: RegExp, meant: string]

/** R\{0} is all but 0, and A\B all of A but B. Any other backslash begins a command. */
const SETS: Row[] = [
  [/\\ ?(?=\{[^\\{}]*\})/g, '∖'],
  [/([A-Z)])(?:\\| \\ )(?=[A-Z](?![A-Za-z]))/g, '$1∖'],
]

/** Signs whose meaning depends on their neighbours, but only in a plain text. */
const IN_TEXT: Row[] = [
  // In a formula field it is a blank.
  [/~/g, '∼'],
  [/(\p{L}) in (?=[\p{L}{[])/gu, '$1∈'],
  // In 1s2 2s2 2p4 and [Ar] 3d5 4s1, the electrons of each shell are raised.
  [/([1-7][spdf])(1?\d)(?= ?[1-7][spdf]\d)/g, '$1^($2)'],
  [/([)\]] ?[1-7][spdf])(1?\d)(?!\d)/g, '$1^($2)'],
]

/** The same for those that a formula field may hold as well. */
const EVERYWHERE: Row[] = [
  // Behind a fraction or a root, a comma parts: \frac12,3.
  [/((?:\\frac *(?:\d|\{[^{}]*\})|\\sqrt) *(?:\d|\{[^{}]*\})),/g, '$1, '],
  [/\{,\}/g, ','],
  // The field raises the strokes of f'', on a phone each by itself. Others write two as one sign.
  [/\\doubleprime(?![a-zA-Z])/g, '\\prime\\prime'],
  [/["″]/g, "''"],
  // German keyboards have no β.
  [/(^|\P{L})ß(?!\p{L})/gu, '$1β'],
  [/\^\{((?:\\prime ?)+)\}/g, '$1 '],
  // In Turkish the sign stands before the number.
  [/(^|[^\d\s\\]\s?)(\\?%)\s?(\d+(?:[.,]\d+)*)/g, '$1$3$2'],
  // The line within {x|x>2}.
  [/\\middle\{\\vert\}/g, '|'],
  // That of the point (2|3) may be closed like an absolute value.
  [/([\d}])\\left\|([\d.,-]+)\\right\|(?=\\right\))/g, '$1|$2'],
  // x = 2 v x = 3, and the Spanish o. But in s = v t = 20 m, the v is a speed.
  [/((\p{L})[\d_{}₀-₉]*\s?=[^=]*?)(?: |\\ )[vo](?: |\\ )(?=\2[\d_{}₀-₉]*\s?=)/gu, '$1∨'],
  // Some write m.a for m·a. But Math.cos is a name, and 9 a.m. a time.
  [/\\(?:left|right)\./g, '\\ '],
  [/(\d ?[ap])\. ?(m)(?!\p{L})/giu, '$1$2'],
  [/([^.\s]) ?\. ?(?=Δ?\p{L}(?!\p{L}))/gu, '$1*'],
  [
    new RegExp(
      `(\\\\[a-zA-Z]+|(?:^|\\P{L})\\p{L}|[\\d)₀-₉])\\.(?=\\\\?(?:${FUNCTION})|(?:${LETTER_NAME})(?!\\p{L}))`,
      'gu',
    ),
    '$1*',
  ],
]

/** What a text means, each thing written in one way, and whether it is that of a formula field. */
export function cleanText(written: string, signs: NumberSigns = UNKNOWN_SIGNS): { text: string; isLatex: boolean } {
  const source = SETS.reduce(replace, written)
  const isLatex = usesCommands(source)
  const latin = partLists(latinSigns(withoutHollows(source), signs), signs, ', ')
  return { text: [...(isLatex ? [] : IN_TEXT), ...EVERYWHERE].reduce(replace, latin), isLatex }
}

const replace = (text: string, [typed, meant]: Row) => text.replace(typed, meant)

/** Whether braces hold things together, as in a formula field, or are those of a set. */
const usesCommands = (text: string) => /\\|[\^_] ?\{/.test(text)
