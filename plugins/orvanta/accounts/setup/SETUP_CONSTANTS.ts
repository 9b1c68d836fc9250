import { namesOf } from '#foundation/constants/namesOf.ts'

export const SETUP_CONSTANTS = {
  TREE_ITEMS: {
    USER_MANAGEMENT: 'userManagement',
    STANDARDS: 'tenantStandards',
    PERFORMANCE_BANDS: 'performanceBands',
    ROSTERS: 'rosterView',
    STAFF: 'staff',
    STUDENT: 'student',
    ROLE: 'role',
    JOB_RESULTS: 'jobView',
    AUTHENTICATION_PROVIDERS: 'authenticationProviders',
    MARKETPLACE_MANAGEMENT: 'marketplaceManagement',
    MARKETPLACE_PENDING_ITEMS: 'marketplace.pendingItems',
    MARKETPLACE_REVIEWED_ITEMS: 'marketplace.reviewedItems',
  },
  SEARCH_TYPES: { QUERY: 'query', BROWSE: 'browse' },
  OBJECT_TYPES: namesOf(
    'USER',
    'ROLE',
    'PERFORMANCE_BAND',
    'ROSTERS',
    'JOB_RESULTS',
    'AUTHENTICATION_PROVIDERS',
    'STAFF',
    'STUDENT',
    'MARKETING',
  ),
  ITEM_ACTIONS: {
    EDIT: 'edit',
    DELETE: 'delete',
    COPY: 'copy',
    DOWNLOAD: 'downLoad',
    SELECT_ALL: 'selectAll',
    CANCEL: 'cancel',
    SAVE: 'save',
  },
  USER_TYPES: { STAFF: 'staff', STUDENT: 'student' },
  USER_ROLES: { STAFF: 'staff', STUDENT: 'student', TEACHER: 'teacher' },
} as const

export type NodeType = (typeof SETUP_CONSTANTS.TREE_ITEMS)[keyof typeof SETUP_CONSTANTS.TREE_ITEMS]

/** A node of the tree, as the modules get it. */
export interface SetupNode {
  id: string
  type: NodeType
  name: string
  hasChildren?: boolean
  /** Another one at each selection: its list starts over. */
  key?: string
}

/** The id of an item that isn't stored yet. */
export const NEW_ID = '_tmp'
