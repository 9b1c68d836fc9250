/*
 * Builds the answer for a public profile page from the profile as its owner reads it, cut down to
 * a list of names for teachers or for publishers. The owner is checked first, then the fields are
 * filtered, and contact data is added only for readers whom rights.ts admits.
 */
import { PUBLISHER_TEXTS } from '#accounts/editor/profileRules.ts'
import { findUser } from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import { findSchool } from '../configuration/school.ts'
import { toOwnProfile } from './records.ts'
import { hasPublicProfile, mayReadExtendedProfile } from './rights.ts'

const OF_EVERYBODY = ['globalId', 'firstName', 'lastName', 'avatarPath']

/** What the public page shows. Nothing else leaves the server. */
const SHOWN = {
  TEACHER: [...OF_EVERYBODY, 'displayName', 'professionalTitle', 'subjects', 'educationLevels', 'bio'],
  PUBLISHER: [...OF_EVERYBODY, 'logoPath', 'bannerPath', ...Object.keys(PUBLISHER_TEXTS)],
}

export function describePublicProfile({ db, user }: Call, id: string) {
  const owner = findUser(db, id)
  // One refusal for all, so that it doesn't tell whose id this is.
  if (!hasPublicProfile(owner)) throw refusal(403, 'error.profile.not.found')
  const profileType = owner.userIsPublisher ? 'PUBLISHER' : 'TEACHER'
  const whole = toOwnProfile(db, owner)
  // The whole profile also holds the email, the location and whether there is a password. Since
  // names are let through and not taken out, a new field stays private until SHOWN lists it.
  const shown = Object.fromEntries(Object.entries(whole).filter(([name]) => SHOWN[profileType].includes(name)))
  const school = findSchool(db)
  // For other readers this is undefined, and JSON.stringify then leaves the key out altogether.
  const extendedUserProfile = mayReadExtendedProfile(user, owner)
    ? { email: whole.email, usernames: [{ tenantName: school.name, username: owner.login }], tenantIDs: [school.id] }
    : undefined
  return { profileType, profile: JSON.stringify({ ...shown, id, extendedUserProfile }) }
}
