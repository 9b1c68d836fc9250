import { nameKey } from '../locale/nameKey.ts'
import { formatUserFullname } from './userNames.ts'

interface Named {
  firstName?: string
  lastName?: string
}

const FIELDS = ['firstName', 'lastName'] as const

/**
 * Whether a row that gives an account's user name speaks of somebody else. That user name alone proves nothing: families
 * share an address, and schools form user names by rules that two names may meet. What is empty says nothing.
 */
export function namesAnother(account: Named, row: Named): boolean {
  const told = FIELDS.filter((field) => account[field]?.trim() && row[field]?.trim())
  const only = (named: Named) => Object.fromEntries(told.map((field) => [field, named[field]]))
  return fullNameKey(only(account)) !== fullNameKey(only(row))
}

/** The same for all ways to write one name. Two people may still share it: whoever knows them is asked. */
export function fullNameKey({ firstName, lastName }: Named): string {
  return nameKey(formatUserFullname({ firstName, lastName })).trim()
}
