interface Named {
  firstName?: string
  middleName?: string
  lastName?: string
  userLoginId?: string
}

/** First and last name, as lists and tooltips show a person. */
export function formatUserFullname(person?: Named | null): string {
  return joinNames(person?.firstName, person?.lastName)
}

/** The same, or the sign-in name of a user who has neither. */
export function nameOrLogin(user?: Named | null): string {
  return formatUserFullname(user) || user?.userLoginId || ''
}

export function nameWithMiddle(person?: Named | null): string {
  return joinNames(person?.firstName, person?.middleName, person?.lastName)
}

function joinNames(...names: (string | undefined)[]): string {
  return names
    .map((name) => name?.trim())
    .filter(Boolean)
    .join(' ')
}
