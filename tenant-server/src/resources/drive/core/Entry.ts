import type { IncomingHttpHeaders } from 'node:http'
import type { User } from '../../../auth/users.ts'
import type { Store } from '../../../store/Store.ts'
import type { Properties } from './properties.ts'

/** The kind of tree that an entry lies in, by the source type that requests name it with. */
export type Place = 'user_drive' | 'shared_category' | 'user_community'

/** The folder at the top of the school's community. The first step of the store makes it. */
export const COMMUNITY_ID = 'c0aa4f1e6b7d4c0e9a55d1c3b8e2f701'

/** One thing in the drive. A link has its own id, place and position, and everything else of its target. */
export interface Entry {
  /** The `categoryObjectId` of requests. */
  id: string
  parentId: string | null
  /** The topmost entry above it: a drive's root, a shared folder, the community, or one outside every tree. */
  rootId: string
  place: Place | null
  objectType: string
  objectId: string
  /** Nobody owns what only grants open. */
  ownerId: string | null
  authorId: string | null
  name: string
  properties: Properties
  hasAssessment: boolean
  sharing: 'PRIVATE' | 'EVERYONE'
  /** The folder of the community that lists it. */
  shelfId: string | null
  openCollaboration: boolean
  protected: boolean
  featured: boolean
  /** The product that it was taken from. */
  fromProduct: string | null
  /** The product that it is published as. */
  productId: string | null
  price: number | null
  revoked: boolean
  sortSeq: number
  linkTo: string | null
  createdAt: number
  updatedAt: number
  deleted: boolean
}

/** Somebody who asks, perhaps a guest. A route's call is one. */
export interface Reader {
  db: Store
  now: number
  user: User | null
  /** For grants that go by a cookie. */
  headers?: IncomingHttpHeaders
}

/** Somebody who changes the drive. The call of a route behind a sign-in is one. */
export interface Actor extends Reader {
  user: User
  newId: () => string
}

export function isFolder({ objectType }: Pick<Entry, 'objectType'>): boolean {
  return objectType === 'CATEGORY' || objectType === 'MICRO_COMMUNITY'
}

/** Outside every tree, as what only a lesson shows. A copy that still grows is part of its folder's tree. */
export const liesNowhere = ({ id, rootId, place }: Entry): boolean => rootId === id && place === null

/** Whether other entries can lie in it. */
export function isContainer(entry: Pick<Entry, 'objectType'>): boolean {
  return isFolder(entry) || ['LEARNING_PACK', 'LEARNINGPACK', 'COURSE', 'UNIT', 'ASSIGNMENT'].includes(entry.objectType)
}
