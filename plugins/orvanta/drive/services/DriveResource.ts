/** What the server lets the user do with an entry. Menus follow it. */
export interface DriveRights {
  read: boolean
  edit: boolean
  copy: boolean
  /** Shares, protects and publishes. */
  share: boolean
  /** Moves and deletes. */
  move: boolean
}

export interface PathElement {
  id: string
  name?: string
  objectType?: string
  sourceType?: string
}

/** A place that resources come from. */
export interface Provider {
  id: string
  sourceType: string
  name?: string
  text?: string
  external?: boolean
  connected?: boolean
  /** Of a repository, once it is connected. */
  userRepoId?: string
  /** The address of the server that holds a repository. */
  domain?: string
  rights?: DriveRights
}

/** A record of a reference list. */
export interface Coded {
  id: string
  name?: string
  title?: string
  description?: string
}

export interface Standard {
  id: string
  code?: string
  standardText?: string
}

export interface SubscriptionInfo {
  productId?: number | string
  expirationDate?: number
  status?: string
  /** Its address opens only with a token. */
  requiresAuthentication?: boolean
  /** Rich text of the publisher. */
  instructions?: string
}

/** How an item is described, in its row and in its stored entry alike. */
export interface ItemProperties {
  name?: string
  title?: string
  description?: string
  notes?: string
  tags?: string
  url?: string
  duration?: number
  subject?: Coded | string | null
  language?: Coded | string | null
  gradeLevels?: (Coded | string)[]
  regions?: (Coded | string)[]
  learningStandardItems?: Standard[]
  sections?: Coded[]
  assignmentType?: Coded | string | null
  thumbnailResource?: { id?: string } | null
  hasAssessment?: boolean
}

/** Who else reads an item, by all that holds it and all that has been sent. */
export interface Readers {
  /** What it is shared with the whole school by: itself, a folder above it, or a course that it is part of. */
  school?: { id: string; name: string }
  /** Colleagues who have its address can change it. */
  isOpenToEdit: boolean
  colleagues: { userId: string; name: string; invitedTo: string | null }[]
}

/** The stored item, under the id of its object, with the fields of its kind. */
export interface DriveEntry extends ItemProperties {
  id?: string
  objectId?: string
  objectType?: string
  external?: boolean
  convertedPages?: number
  featured?: boolean
  likesCount?: number
  liked?: boolean
  commentsCount?: number
  users?: { userId: string; personId: string; name: string }[]
  /** For those who keep it. */
  readers?: Readers
  /** In the place of all else when the details couldn't be read. */
  error?: boolean
  errorKeys?: string[]
  [field: string]: unknown
}

/** An entry as any source sends it. */
export interface RawResource extends ItemProperties {
  id?: string
  categoryObjectId?: string
  categoryId?: string
  objectId?: string
  objectType?: string
  resourceType?: string
  mimeType?: string
  sourceType?: string
  /** The outside service that found it. */
  source?: string
  owner?: boolean
  external?: boolean
  converted?: boolean
  convertedPages?: number
  copiedByReference?: boolean
  thumbnailPath?: string | null
  thumbNailUrl?: string
  thumbnailResourceId?: string
  serverDomain?: string
  sharedCategoryId?: string
  systemFolder?: boolean
  authorAndOwner?: boolean
  protectedObject?: boolean
  featured?: boolean
  sharedStatus?: string | boolean
  /** By itself or a folder above it. */
  isSharedWithSchool?: boolean
  productId?: number | string
  fromProduct?: string
  /** From the marketplace, and not free for every colleague. */
  isBought?: boolean
  revoked?: boolean
  lastUpdatedOn?: number
  itemCount?: number
  /** Which game a learning activity is. */
  activityType?: string
  hasChildren?: boolean
  /** What holds it, from the top of its drive on. */
  drivePath?: PathElement[]
  rights?: DriveRights
  subscriptionInfo?: SubscriptionInfo
  driveEntry?: DriveEntry
  /** What has come into the folder together with a new entry, such as a copied lesson's games. */
  beside?: RawResource[]
  [field: string]: unknown
}

/** An entry of any source in the one form that the drive's screens read. */
export interface DriveResource extends RawResource {
  id: string
  name: string
  objectType: string
  componentType: string
  sourceType: string
  url?: string
  relativeExternal?: boolean
  canShare?: boolean
  canDownload?: boolean
  ignoreThumbInDrive?: boolean
  formattedURL?: string
  formattedAbsoluteURL?: string
  thumbnailURL?: string
  thumbnailAbsoluteURL?: string
  serverRepoId?: string
  provider?: Provider
  /** These come with the details. */
  path?: PathElement[]
  location?: string
  protectedItem?: boolean
  authorProfile?: AuthorProfile
  hasSubscriptionContent?: boolean
}

export interface AuthorProfile {
  publicName?: string
  companyName?: string
  firstName?: string
  lastName?: string
}

export interface DriveItemDetails {
  id?: string
  driveEntry: DriveEntry
  authorProfile?: AuthorProfile
  path?: PathElement[]
  sharedStatus?: string
  protectedItem?: boolean
  authorAndOwner?: boolean
  thumbnailResource?: { id?: string } | null
  subscriptionInfo?: SubscriptionInfo
  hasNonPublishableContent?: boolean
  /** It is, or holds, a link that opens only with a token. */
  holdsAuthenticatedContent?: boolean
  hasSubscriptionContent?: boolean
  requiresAuthentication?: boolean
  productId?: number | string
  rights?: DriveRights
}

/** Which entries a list holds. */
export interface DriveFilter {
  objectTypes?: readonly string[]
  /** The whole source, not one folder. */
  allDrive?: boolean
  includeLBA?: boolean
  includeNonLbaLesson?: boolean
  excludeProtected?: boolean
  external?: boolean
  gradeLevels?: string[]
  languages?: string[]
  regions?: string[]
  subjects?: string[]
  learningStandardItems?: string[]
  tags?: string[]
  /** The source that an advanced search looks in. */
  drive?: Partial<Provider>
}
