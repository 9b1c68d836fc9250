import { formatLocale } from './formatLocale.ts'

export interface NumberSigns {
  decimal: string
  /** Between thousands; a plain space for every kind of space. */
  group: string
}

/** For a text whose language isn't known: only what has one meaning everywhere is a number. */
export const UNKNOWN_SIGNS: NumberSigns = { decimal: '', group: '' }

/** (1/2,3) and the set {1,2}, but not f(0,5), which is written so in other languages. */
const LIST = /[([{][^()[\]{}]*\/[^()[\]{}]*|(?:^|[^\\^_\w\]}])\{[^{}]*|\\(?:\{|lbrace)[^{}\\]*/g
const COMMA = /,(?!\d{3}(?!\d))/g

const SIGNS = new Map<string, NumberSigns>()

/** With which signs a language writes numbers; the page's, unless another is named. */
export function numberSigns(language?: string): NumberSigns {
  const locale = formatLocale(language)
  const signs = SIGNS.get(locale) ?? findSigns(locale)
  SIGNS.set(locale, signs)
  return signs
}

/** Where a point is the decimal sign, a comma parts the numbers of a set, and of brackets that hold a fraction. Another sign is put for it. */
export const partLists = (text: string, { decimal }: NumberSigns, comma: string) =>
  decimal === '.' ? text.replace(LIST, (list) => list.replace(COMMA, comma)) : text

/** What parts the cells of a CSV file: spreadsheets expect a semicolon where the comma is the decimal sign, and the Swiss. */
export function cellSign(language?: string): string {
  return numberSigns(language).decimal === ',' || /-CH\b/.test(formatLocale(language)) ? ';' : ','
}

function findSigns(locale: string): NumberSigns {
  // Some languages part the thousands only from five digits on.
  const parts = new Intl.NumberFormat(locale).formatToParts(12_345.6)
  const signOf = (type: string) => parts.find((part) => part.type === type)?.value.replace(/\s/, ' ')
  return { decimal: signOf('decimal') ?? '.', group: signOf('group') ?? '' }
}
