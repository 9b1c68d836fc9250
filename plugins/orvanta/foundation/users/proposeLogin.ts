import { fold } from '../locale/fold.ts'

/** The user name that a student's own name gives, as "ben.castillo"; empty where that has no Latin letters. */
export function proposeLogin({ firstName = '', lastName = '' }: { firstName?: string; lastName?: string }): string {
  const words = fold(`${firstName} ${lastName}`).replaceAll("'", '')
  return words.match(/[a-z\d]+/g)?.join('.') ?? ''
}
