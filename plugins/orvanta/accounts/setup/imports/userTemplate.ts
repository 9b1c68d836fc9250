/** The header of a file of staff or students. */
export const USER_COLUMNS = {
  firstName: 'First Name',
  lastName: 'Last Name',
  userName: 'User Name',
  email: 'Email',
  password: 'Password',
  active: 'Active',
  external: 'External Authentication',
} as const

export const MARKETING_COLUMNS = { email: 'Email', optIn: 'Opt In' } as const

/** Its sample rows can't be imported as they are: "Y/N" is neither. */
export const USER_TEMPLATE: readonly (readonly string[])[] = [
  Object.values(USER_COLUMNS),
  ['Ines', 'Halvorsen', 'ihalvorsen', 'ines.halvorsen@school.example', 'Marigold527', 'Y/N', 'Y/N'],
  ['Kofi', 'Brennan', 'kbrennan', 'kofi.brennan@school.example', 'Marigold527', 'Y/N', 'Y/N'],
]
