import type { TranslatedLocale } from '../locales.ts'
import { isTranslatedInto } from '../slots.ts'
import { isText, type Text, type TextTree, type Wording } from '../translate.ts'

/** Every English text by its dotted path. */
export type English = Map<string, Text>

/** What translators are told beside the English. */
export interface Notes {
  /** By path: the line in which a piece stands, or what a short word means there. */
  hints: Record<string, string>
  /** The paths at which a wording means something else than elsewhere, by that meaning. */
  meanings: Record<string, string[]>
}

/** One thing to translate. */
export interface Entry {
  id: string
  /** The English, and its twins that differ only in capitals, quotation marks or dots. */
  wordings: string[]
  paths: string[]
  /** A second meaning, whose translation is stored by path. */
  meaning?: string
}

/** What a locale has to translate, or what any locale has to, in the order of the areas. */
export function listEntries(english: English, notes: Notes, locale?: TranslatedLocale): Entry[] {
  const meanings = new Map(
    Object.entries(notes.meanings).flatMap(([meaning, paths]) => paths.map((path) => [path, meaning] as const)),
  )
  const entries = new Map<string, Entry>()
  for (const [path, text] of english) {
    if (locale && !isInLocale(locale, path)) continue
    const meaning = meanings.get(path)
    for (const wording of [text].flat()) {
      if (!meaning && !/\p{L}{2}/u.test(wording)) continue
      const id = meaning ? `${wording} (${meaning})` : plainFormOf(wording)
      const entry = entries.get(id) ?? { id, wordings: [], paths: [], meaning }
      if (!entry.wordings.includes(wording)) entry.wordings.push(wording)
      entry.paths.push(path)
      entries.set(id, entry)
    }
  }
  return [...entries.values()]
}

export function isMissing({ paths, wordings, meaning }: Entry, english: English, { texts, keys }: Wording): boolean {
  const open = paths.filter((path) => !(path in keys))
  if (meaning) return open.length > 0
  return open.flatMap((path) => english.get(path)!).some((text) => wordings.includes(text) && !(text in texts))
}

/** A wording file, sorted and without what no screen shows. */
export function tidyWording({ texts, keys }: Wording, english: English, locale: TranslatedLocale): Wording {
  const paths = [...english.keys()].filter((path) => isInLocale(locale, path))
  const used = paths.filter((path) => !(path in keys)).flatMap((path) => english.get(path)!)
  return { texts: pickSorted(texts, new Set(used)), keys: pickSorted(keys, new Set(paths)) }
}

export function textsOf(tree: TextTree, parent = ''): [string, Text][] {
  return Object.entries(tree).flatMap(([key, value]) =>
    isText(value) ? [[parent + key, value] as [string, Text]] : textsOf(value, `${parent}${key}.`),
  )
}

export function isInLocale(locale: TranslatedLocale, path: string): boolean {
  const keys = path.split('.')
  return keys.every((_, index) => isTranslatedInto(locale, keys.slice(0, index + 1).join('.')))
}

/** The first letter keeps its case: a word in lower case stands inside a line. */
function plainFormOf(wording: string): string {
  const plain = wording.replaceAll('’', "'").replace(/[“”]/g, '"').replaceAll('…', '...')
  return plain.charAt(0) + plain.slice(1).toLowerCase()
}

function pickSorted<Value>(record: Record<string, Value>, wanted: Set<string>): Record<string, Value> {
  const kept = Object.keys(record).filter((key) => wanted.has(key))
  return Object.fromEntries(kept.sort().map((key) => [key, record[key]!]))
}
