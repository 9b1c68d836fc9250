import { builtInName } from '#foundation/locale/builtInName.ts'
import { lang } from '#foundation/locale/lang.ts'

/** A course is named by its subject and grade, which travel in English: this is its name in the page's language. */
export function courseName(name: string): string {
  const subjects = Object.keys(lang.names.subjects).filter((one) => `${name} `.startsWith(`${one} `))
  const subject = subjects.toSorted((a, b) => b.length - a.length)[0]
  if (!subject) return name
  return [subject, name.slice(subject.length + 1)].map(builtInName).join(' ').trim()
}
