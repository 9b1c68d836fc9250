import { foldCase } from '../locale/foldCase.ts'

interface Named {
  firstName?: string
  middleName?: string
  lastName?: string
  userLoginId?: string
  /** The user name, only of a student who shares the full name with another of the same list. */
  namesakeLogin?: string | null
}

/** First and last name, as lists and tooltips show a person. Of two with one name each has the user name too. */
export function formatUserFullname(person?: Named | null): string {
  return joinNames(person?.firstName, person?.lastName, person?.namesakeLogin && `(${person.namesakeLogin})`)
}

/** The same, or the sign-in name of a user who has neither. */
export function nameOrLogin(user?: Named | null): string {
  return formatUserFullname(user) || user?.userLoginId || ''
}

export function nameWithMiddle(person?: Named | null): string {
  return joinNames(person?.firstName, person?.middleName, person?.lastName)
}

/** Arabic letters would join into what reads as a word, and are kept apart as in its abbreviations. */
export function joinInitials(first: string, last: string): string {
  return /\p{Script=Arabic}$/u.test(first) ? `${first}\u200c${last}` : first + last
}

/** The same for names that readers can't tell apart: by case, spaces or signs that aren't drawn. */
export function foldName(name: string): string {
  const drawn = name.replace(/\p{Default_Ignorable_Code_Point}|(?!\s)\p{Cc}/gu, '')
  return foldCase(drawn.replace(/[\s\u2800]+/g, ' ').trim())
}

/** Whether readers see anything of it. A name of blank signs would be an empty row in a list. */
export function isLegibleName(name: string): boolean {
  return /[^\s\p{Cc}\p{Default_Ignorable_Code_Point}\u2800]/u.test(name)
}

function joinNames(...names: (string | null | undefined)[]): string {
  return names
    .map((name) => name?.trim())
    .filter(Boolean)
    .join(' ')
}
