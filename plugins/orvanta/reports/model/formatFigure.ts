/*
 * Formats numbers for display by the page's language; `toLocaleString` rounds to three decimals
 * unless told otherwise.
 */
import { formatLocale } from '#foundation/locale/formatLocale.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'

/** With the decimal sign of the page's language. */
export function formatFigure(value: number): string {
  return value.toLocaleString(formatLocale())
}

/**
 * Takes a value out of 100, not a fraction.
 */
export function formatPercent(percent: number): string {
  return stringFormat(lang.report.performance.scoresTable.percentageFormat, formatFigure(percent))
}
