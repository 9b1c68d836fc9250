import type { TranslatedLocale } from '../locales.ts'
import type { Wording } from '../translate.ts'
import { formOf } from './findFaults.ts'
import { type English, type Entry, isInLocale, isMissing, listEntries, type Notes, tidyWording } from './listEntries.ts'

const BATCH_SIZE = 400

/** Hands out the English under numbers, and takes translations back by them. */
export class Batches {
  /** The entries' ids by number, from 1. A number once given never changes, whatever becomes of the English. */
  readonly ids: string[]
  private readonly currentIds: Set<string>
  private readonly english: English
  private readonly notes: Notes

  constructor(english: English, notes: Notes, givenIds: string[] = []) {
    this.english = english
    this.notes = notes
    this.currentIds = new Set(listEntries(english, notes).map(({ id }) => id))
    this.ids = [...new Set([...givenIds, ...this.currentIds])]
  }

  findMissing(locale: TranslatedLocale, wording: Wording): Map<number, Entry> {
    return new Map([...this.entriesOf(locale)].filter(([, entry]) => isMissing(entry, this.english, wording)))
  }

  /** The entries as a translator reads them: in batches, under the key that they share. */
  print(entries: Map<number, Entry>): string {
    const numbers = [...entries.keys()].sort((one, other) => one - other)
    const lines: string[] = []
    let parent = ''
    for (const [index, number] of numbers.entries()) {
      if (index % BATCH_SIZE === 0) lines.push(`batch ${number}-${numbers.slice(index, index + BATCH_SIZE).at(-1)}`)
      const { wordings, paths, meaning } = entries.get(number)!
      const [, own = '', key] = paths[0]!.match(/^(.*)\.([^.]+)$/) ?? []
      if (own !== parent) lines.push(`# ${own}`)
      parent = own
      const hints = new Set([meaning ?? [], ...paths.map((path) => this.notes.hints[path] ?? [])].flat())
      const where = paths.length > 1 ? `${key} +${paths.length - 1}` : key
      lines.push(`${number} ${wordings[0]!.trim()} ‹${[where, ...hints].join('; ')}›`)
    }
    return lines.join('\n')
  }

  /** The wording with a file's lines in it, or the reasons for which none of them is taken. */
  merge(locale: TranslatedLocale, before: Wording, file: string): { wording: Wording; refusals: string[] } {
    const entries = this.entriesOf(locale)
    const wording = structuredClone(before)
    const refusals: string[] = []
    const ranges: [number, number][] = []
    const given = new Set<number>()

    for (const line of file.split('\n').map((each) => each.trim())) {
      const [, first, last] = line.match(/^batch (\d+)-(\d+)$/) ?? []
      const [, digits, text = ''] = line.match(/^(\d+)\s+(.+)$/) ?? []
      const [, path, exception = ''] = line.match(/^([a-z]\w*\.\S+) = (.+)$/) ?? []
      let refusal: string | undefined
      if (first) ranges.push([Number(first), Number(last)])
      else if (digits) {
        const number = Number(digits)
        refusal = given.has(number) ? 'stands twice' : this.take(wording, number, entries.get(number), text)
        given.add(number)
      } else if (path) refusal = this.takeException(wording, locale, path, exception)
      else if (line && !line.startsWith('#')) refusal = 'is neither a batch, a number with its text, nor a path'
      if (refusal) refusals.push(`"${line}" ${refusal}.`)
    }

    for (const number of this.findMissing(locale, before).keys()) {
      const isDue = ranges.some(([first, last]) => first <= number && number <= last)
      if (isDue && !given.has(number)) refusals.push(`${number} is left out: ${entries.get(number)!.wordings[0]}`)
      if (!isDue && given.has(number)) refusals.push(`${number} lies outside the file's "batch FIRST-LAST" lines.`)
    }
    return { wording: refusals.length ? before : tidyWording(wording, this.english, locale), refusals }
  }

  /** A number whose English stays as it is in this locale is passed over, so that one list serves for all. */
  private take(wording: Wording, number: number, entry: Entry | undefined, text: string): string | undefined {
    if (!entry) {
      const isKnown = this.currentIds.has(this.ids[number - 1] ?? '')
      return isKnown ? undefined : 'translates English that has changed since: delete the line'
    }
    for (const source of entry.wordings) {
      const translation = withBlanks(text, source)
      if (formOf(translation) !== formOf(source)) return `must keep ${formOf(source)} of "${source}"`
      if (!entry.meaning) wording.texts[source] = translation
      else for (const path of entry.paths) wording.keys[path] = translation
    }
    return undefined
  }

  private takeException(wording: Wording, locale: TranslatedLocale, path: string, text: string): string | undefined {
    const source = this.english.get(path)
    if (source === undefined || !isInLocale(locale, path)) return 'names no text that is translated'
    const translation = Array.isArray(source) ? text.split(' | ') : withBlanks(text, source)
    if (formOf(translation) !== formOf(source)) return `must keep ${formOf(source)} of "${source}"`
    wording.keys[path] = translation
    return undefined
  }

  private entriesOf(locale: TranslatedLocale): Map<number, Entry> {
    const numbers = new Map(this.ids.map((id, index) => [id, index + 1]))
    return new Map(listEntries(this.english, this.notes, locale).map((entry) => [numbers.get(entry.id)!, entry]))
  }
}

/** Blanks at the edges can't be seen in a list, so they come from the English. "=" keeps the English. */
function withBlanks(text: string, source: string): string {
  return text === '=' ? source : source.match(/^ */)![0] + text + source.match(/ *$/)![0]
}
