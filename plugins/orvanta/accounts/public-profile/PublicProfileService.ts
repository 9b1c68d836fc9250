import { RestClient } from '#foundation/rest/RestClient.ts'
import type { Profile } from '../editor/Profile.ts'

export type ProfileType = 'TEACHER' | 'PUBLISHER'

/** Only its owner and those who keep the accounts get it. */
export interface ExtendedUserProfile {
  email?: string
  usernames?: { tenantName?: string; username?: string }[]
  tenantIDs?: string[]
}

export interface PublicProfile extends Profile {
  extendedUserProfile?: ExtendedUserProfile
}

export const PublicProfileService = {
  /** The profile comes as JSON text. */
  getPublicProfile: (id: string) =>
    RestClient.get<{ profileType: ProfileType; profile: string }>({ url: `/profile/public/${encodeURIComponent(id)}` }),
}
