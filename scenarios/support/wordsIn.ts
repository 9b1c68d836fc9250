import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { Wording } from '#strings/translate.ts'

/** Says in a language what a page says in English. */
export async function wordsIn(locale: string) {
  const texts = await readWording(locale)
  return (english: string, ...values: unknown[]): string => {
    const text = texts[english]
    if (text === undefined) throw new Error(`No page says "${english}" in ${locale}`)
    return stringFormat(text, ...values)
  }
}

/** A language's translations by their English. */
export async function readWording(locale: string): Promise<Record<string, string>> {
  const { default: wording }: { default: Wording } = await import(
    `../../plugins/orvanta/strings/wording/${locale}.json`
  )
  return wording.texts
}
