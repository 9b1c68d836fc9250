import { root } from '#strings/root.ts'
import { isInLocale, textsOf } from '#strings/translating/listEntries.ts'
import japanese from '#strings/wording/ja.json'
import type { StorySchool } from './StorySchool.ts'

/** Initials, addresses, a part of our name, and the kind of a product on the home page, which stays as it comes. */
const NO_WORDS = /^([A-Z]{2}|https?:.*|Desktop|lesson)$/

/** Of the texts that read alike on an English and a Japanese page: those that are neither the school's nor meant to. */
export function leftInEnglish({ db }: StorySchool, texts: Iterable<string>): string[] {
  const tables = db.all<{ name: string }>(
    "SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite_%'",
  )
  const data = tables.flatMap(({ name }) => db.all<object>(`SELECT * FROM "${name}"`).flatMap(leavesOf))
  const names = Object.entries(japanese.texts).flatMap(([english, own]) => (english === own ? [own] : []))
  const known = [...new Set([...names, ...data])].filter((value) => value.length > 1)
  known.sort((a, b) => b.length - a.length)
  const withoutKnown = (text: string) => known.reduce((rest, value) => rest.replaceAll(value, ' '), text)
  return [...texts].filter(
    (text) => /[a-z]{2}/i.test(withoutKnown(text)) && !NO_WORDS.test(text) && !ENGLISH.some((one) => one.test(text)),
  )
}

/** What the wordings leave in English. Of an area without Japanese, only what no other area translates. */
const ENGLISH = textsOf(root).flatMap(([path, text]) => {
  const isLeft = isInLocale('ja', path)
    ? path in japanese.keys && japanese.keys[path as keyof typeof japanese.keys] === text
    : isInLocale('ja', path.split('.')[0]!) || !(String(text) in japanese.texts)
  return isLeft
    ? [text].flat().map((one) => new RegExp(`^${one.replace(/[^\w{} ]/g, '\\$&').replace(/\{\d\}/g, '.+')}$`))
    : []
})

/** The texts in a stored value, which may be JSON and HTML. */
function leavesOf(value: unknown): string[] {
  if (typeof value === 'object' && value !== null) return Object.values(value).flatMap(leavesOf)
  if (typeof value !== 'string') return []
  if (/^[[{]/.test(value)) {
    try {
      return leavesOf(JSON.parse(value))
    } catch {
      // A text that happens to begin like JSON.
    }
  }
  return value.split(/<[^>]*>/).map((text) => text.trim())
}
