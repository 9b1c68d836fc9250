import { formatLocale } from './formatLocale.ts'
import { formatNumber } from './formatNumber.ts'
import { beginsFromRight } from './readsFromRight.ts'

/** Signs by which a name would turn round the rest of its sentence. */
const TURNING = /[\u202a-\u202e]/g

/** A form for each kind of number that a language tells apart: `{0, plural, one {# card} other {# cards}}`. */
export const PLURAL = /\{(\d), plural,((?: \w+ \{[^{}]*\})+)\}/g

/**
 * Fills `{0}`, `{1}` and so on with the values in order. Zero shows as "0", a missing, empty or false value as nothing;
 * a placeholder without a value stays. Decimals are written as in the page's language.
 */
export function stringFormat(template: string, ...values: unknown[]): string {
  const text = template.replace(PLURAL, (_, index, forms) => choosePlural(forms, Number(values[index])))
  const filled = values.reduce<string>((part, value, index) => part.replaceAll(`{${index}}`, () => write(value)), text)
  return keepDirection(text, filled)
}

/** Its first letter decides from which side a text is read: a Latin name there would turn an Arabic sentence round. */
function keepDirection(template: string, text: string): string {
  const isTurned = globalThis.document?.dir === 'rtl' && beginsFromRight(template) && !beginsFromRight(text)
  return isTurned ? `\u200f${text}` : text
}

function choosePlural(forms: string, count: number): string {
  const texts = new Map(Array.from(forms.matchAll(/(\w+) \{(.*?)\}/g), ([, kind, text]) => [kind, text]))
  const kind = new Intl.PluralRules(formatLocale()).select(count)
  return (texts.get(kind) ?? texts.get('other') ?? '').replaceAll('#', write(count))
}

function write(value: unknown): string {
  if (typeof value === 'number' && !Number.isNaN(value)) return formatNumber(value)
  return String(value || '').replace(TURNING, '')
}

export const StringFormatter = { format: stringFormat }
