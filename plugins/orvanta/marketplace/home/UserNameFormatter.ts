import { namesOf } from '#foundation/constants/namesOf.ts'
import { lang } from '#foundation/locale/lang.ts'

/** The names that a person has given to their profile. */
export interface Profile {
  displayName?: string
  publicName?: string
  companyName?: string
  firstName?: string
  lastName?: string
}

const locationTypes = namesOf('PUBLIC', 'PUBLICPROFILE', 'PRIVATE', 'GREETING')

/** Under which name a person is shown, which depends on the place. */
export const UserNameFormatter = {
  locationTypes,

  getAppropriateUserName(location: string, profile?: Profile | null): string {
    const { displayName, publicName, companyName, firstName, lastName } = profile ?? {}
    const fullName = firstName && lastName && `${firstName} ${lastName}`
    const choices: Record<string, (string | undefined)[]> = {
      [locationTypes.PUBLIC]: [publicName, companyName, fullName],
      [locationTypes.PUBLICPROFILE]: [companyName, publicName, fullName],
      [locationTypes.PRIVATE]: [displayName, fullName],
      [locationTypes.GREETING]: [displayName, firstName],
    }
    return choices[location]?.find(Boolean) ?? lang.core.usernames.usernameFallback
  },
}
