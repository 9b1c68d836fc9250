import { nameKey } from '../locale/nameKey.ts'
import { formatUserFullname } from './userNames.ts'

interface Named {
  firstName?: string
  lastName?: string
}

const FIELDS = ['firstName', 'lastName'] as const

/** Whether two people have one name, however it is written. They may still be two: whoever knows them is asked. */
export function areNamesakes(one: Named, other: Named): boolean {
  return fullNameKey(one) === fullNameKey(other)
}

/**
 * Whether a row that gives an account's user name speaks of somebody else. That user name alone proves nothing: families
 * share an address, and schools form user names by rules that two names may meet. What is empty says nothing.
 */
export function namesAnother(account: Named, row: Named): boolean {
  const told = FIELDS.filter((field) => account[field]?.trim() && row[field]?.trim())
  const only = (named: Named) => Object.fromEntries(told.map((field) => [field, named[field]]))
  return !areNamesakes(only(account), only(row))
}

/** The same for all ways to write one name. */
export function fullNameKey({ firstName, lastName }: Named): string {
  return nameKey(formatUserFullname({ firstName, lastName })).trim()
}
