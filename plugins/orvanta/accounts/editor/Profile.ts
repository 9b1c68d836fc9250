interface Reference {
  id?: string
}

/** What the editor reads and writes of a `UserProfileSchema` record. What a user hasn't told is missing or empty. */
export interface Profile {
  globalId?: string
  firstName?: string
  lastName?: string
  displayName?: string
  email?: string
  emailOptIn?: string
  hasPassword?: boolean
  avatarPath?: string
  bio?: string
  professionalTitle?: Reference
  workLocationType?: Reference
  roleStartYear?: number
  subjects?: (Reference & { title?: string })[]
  educationLevels?: (Reference & { name?: string })[]
  classroom?: {
    sameClass?: boolean
    randomDevice?: boolean
    bringDevice?: boolean
    deviceAllocation?: { code?: string }
    /** With ";" between them. */
    deviceTypes?: string
  }
  location?: { country?: Reference; state?: Reference; city?: string; postalCode?: string }
  publicName?: string
  companyName?: string
  slogan?: string
  websiteUrl?: string
  locationText?: string
  description?: string
  otherInfo?: string
  logoPath?: string
  bannerPath?: string
  bannerColor?: string
}

/** What a field reports. A change of a password names the entry by its `type`. */
export interface FieldChange {
  name: string
  value: unknown
  type?: string
}
