/*
 * Works out what the setup page offers the signed-in user: the nodes of its tree and the entries
 * of the tree's menus. `listNodes` filters a fixed table by permission and tenant feature and
 * turns it into tree nodes. `listActions` builds every possible entry with a `permission` flag and
 * a `capable` test, and leaves the choice for a given node to the filter that is run over them.
 * Both read the user, the features and the language when called, so their results must be fetched
 * again once any of these changes.
 */
import type { PermissionCode } from '#foundation/constants/PERMISSION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { SEPARATOR } from '#ui-kit/elements/buttons/MenuItemFilter.ts'
import type { NodeType, SetupNode } from '../SETUP_CONSTANTS.ts'

interface NodeKind {
  type: NodeType
  icon: string
  /** Any of them shows it. */
  codes: PermissionCode[]
  /**
   * A further condition beside the permissions; without it the node depends on `codes` alone. It
   * is called without a receiver, so a function put here must not rely on `this`.
   */
  isOffered?: () => boolean
  children?: NodeKind[]
}

/**
 * Shared by the marketplace parent and both its children, so the three appear or vanish together.
 */
const REVIEWERS: PermissionCode[] = ['TENANT_CONFIGURATION_ADMIN']

/**
 * The order here is the order in the tree. The `isOffered` functions are stored uncalled, so
 * features are read at each `listNodes` call and not when the module loads.
 */
const NODES: NodeKind[] = [
  {
    type: 'userManagement',
    icon: 'user-group',
    codes: ['USER_MANAGE'],
    children: [
      { type: 'staff', icon: 'person', codes: ['USER_MANAGE'] },
      { type: 'student', icon: 'mortar-board', codes: ['USER_MANAGE'] },
      { type: 'role', icon: 'lock', codes: ['ROLE_CRUD'] },
    ],
  },
  { type: 'rosterView', icon: 'list-ul', codes: ['ROSTER_VIEW_READ'] },
  { type: 'jobView', icon: 'file-upload', codes: ['USER_MANAGE', 'MARKETING_REGISTRATION_MANAGE'] },
  { type: 'performanceBands', icon: 'bar-chart-o', codes: ['PERFORMANCE_BANDS_CRUD', 'PERFORMANCE_BANDS_READ'] },
  { type: 'tenantStandards', icon: 'bookmark', codes: ['STANDARDS_ADMIN'], isOffered: AppConfig.isCloudEnabled },
  {
    type: 'authenticationProviders',
    icon: 'sign-in',
    codes: ['AUTHENTICATION_PROVIDER_MANAGE', 'TENANT_CONFIGURATION_ADMIN'],
    isOffered: AppConfig.hasSelfServiceOAuth,
  },
  {
    type: 'marketplaceManagement',
    icon: 'shopping-cart',
    codes: REVIEWERS,
    children: [
      { type: 'marketplace.pendingItems', icon: 'flag', codes: REVIEWERS },
      { type: 'marketplace.reviewedItems', icon: 'check-circle', codes: REVIEWERS },
    ],
  },
]

export interface TreeNode extends SetupNode {
  icon: string
  expanded: boolean
  items: TreeNode[]
}

/** The nodes that the signed-in user may use. A parent that is left out takes its children along. */
export function listNodes(kinds = NODES): TreeNode[] {
  // The wider index type lets a name be looked up by any string; a type without a name shows its
  // own key instead. 'marketplace.pendingItems', for example, is looked up as 'pendingItems'.
  const names: Record<string, string> = lang.config.tree.names
  // Children go through the same filter by recursion. The default `children = []` is what ends it:
  // passing undefined would bring back `NODES` through the parameter's default and recurse without
  // end. `hasChildren` counts the children before they are filtered by permission.
  return kinds
    .filter(({ codes, isOffered }) => UserStore.hasPermission(...codes) && (isOffered?.() ?? true))
    .map(({ type, icon, children = [] }) => ({
      id: type,
      type,
      icon: `p-icon-${icon}`,
      name: names[type.replace('marketplace.', '')] ?? type,
      hasChildren: children.length > 0,
      expanded: true,
      items: listNodes(children),
    }))
}

/**
 * All but `text` is optional because a separator is an entry with nothing else.
 */
export interface TreeAction {
  text: string
  icon?: string
  permission?: boolean
  action?: 'CREATE_ENTITY' | 'IMPORT_ENTITY' | 'CREATE_PERFORMANCE_BAND'
  parentType?: NodeType
  /** What is created or imported. */
  type?: string
  capable?: (node: Partial<SetupNode>) => boolean
}

/** All that the tree's menus can offer. */
export function listActions(): TreeAction[] {
  const texts = lang.config.tree
  const managesUsers = UserStore.hasPermission('USER_MANAGE')
  // With SIS enabled, students can be neither created nor imported here, whatever the user's
  // permissions.
  const addsStudents = managesUsers && !AppConfig.isSISEnabled()
  // Ties an entry to the node of its list and to that node's parent. An entry for 'staff' is thus
  // offered on both 'staff' and 'userManagement', while 'performanceBands' has no parent and names
  // itself.
  const entry = (text: string, permission: boolean, action: TreeAction['action'], type: string, list: NodeType) => {
    const parentType: NodeType = list === 'performanceBands' ? list : 'userManagement'
    const icon = action === 'IMPORT_ENTITY' ? 'p-icon-upload' : 'p-icon-plus'
    const capable = (node: Partial<SetupNode>) => node.type === list || node.type === parentType
    return { text, icon, permission, action, parentType, type, capable }
  }
  const may = (code: PermissionCode) => UserStore.hasPermission(code)
  // Needs both the permission and a tenant that allows email.
  const sendsTips = may('MARKETING_REGISTRATION_MANAGE') && AppConfig.allowEmail()
  return [
    entry(texts.newStaffLbl, managesUsers, 'CREATE_ENTITY', 'STAFF', 'staff'),
    entry(texts.importStaffLbl, managesUsers, 'IMPORT_ENTITY', 'import_staff', 'staff'),
    entry(texts.uploadMarketing, sendsTips, 'IMPORT_ENTITY', 'upload_marketing', 'staff'),
    entry(texts.newStudentLbl, addsStudents, 'CREATE_ENTITY', 'STUDENT', 'student'),
    entry(texts.importStudentLbl, addsStudents, 'IMPORT_ENTITY', 'import_student', 'student'),
    entry(texts.newRoleLbl, may('ROLE_CRUD'), 'CREATE_ENTITY', 'ROLE', 'role'),
    { text: SEPARATOR },
    entry(
      texts.newPerformanceBand,
      may('PERFORMANCE_BANDS_CRUD'),
      'CREATE_PERFORMANCE_BAND',
      'PERFORMANCE_BAND',
      'performanceBands',
    ),
  ]
}
