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

const SAMPLE_PASSWORD = 'Marigold527'
const SAMPLE_ADDRESSES = ['ines.halvorsen@school.example', 'kofi.brennan@school.example'] as const

export const USER_TEMPLATE: readonly (readonly string[])[] = [
  Object.values(USER_COLUMNS),
  ['Ines', 'Halvorsen', 'ihalvorsen', SAMPLE_ADDRESSES[0], SAMPLE_PASSWORD, 'Y/N', 'Y/N'],
  ['Kofi', 'Brennan', 'kbrennan', SAMPLE_ADDRESSES[1], SAMPLE_PASSWORD, 'Y/N', 'Y/N'],
]

/** Whether a row is one of the template's, or has their password, which anybody can read there. */
export function isSample({ email, password }: { email?: string; password?: string }): boolean {
  return password === SAMPLE_PASSWORD || SAMPLE_ADDRESSES.some((address) => address === email)
}
