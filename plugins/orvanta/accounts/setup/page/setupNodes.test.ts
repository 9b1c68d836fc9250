/*
 * Checks which tree nodes and menu entries a user gets for given permissions and tenant features.
 * Each case first writes its strings, features and user into the shared stores through
 * `signInWith`, then calls the list functions, which read those stores at that moment. Nothing is
 * restored afterwards, so a case must set up all that it relies on.
 */
import { runInAction } from 'mobx'
import { expect, test } from 'vitest'
import { FEATURES } from '#foundation/constants/FEATURES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { root } from '#strings/root.ts'
import { MenuItemFilter } from '#ui-kit/elements/buttons/MenuItemFilter.ts'
import { listActions, listNodes } from './setupNodes.ts'

/**
 * Replaces the whole user, so permissions from an earlier case do not linger. Features default to
 * none for the same reason.
 */
function signInWith(held: string[], features: string[] = []): void {
  Object.assign(lang, root)
  AppConfig.tenantFeatures = features
  runInAction(() => Object.assign(UserStore, { user: { permissions: held } }))
}

// In the first case ROLE_CRUD alone shows nothing, because the role node hangs under
// userManagement, which needs USER_MANAGE. The third case holds two more permissions whose nodes
// stay hidden until the fourth switches their features on.
test.each([
  [['ROLE_CRUD', 'USER_READ'], [], []],
  [['USER_MANAGE'], [], ['userManagement', 'staff', 'student', 'jobView']],
  [['PERFORMANCE_BANDS_READ', 'STANDARDS_ADMIN', 'AUTHENTICATION_PROVIDER_MANAGE'], [], ['performanceBands']],
  [
    ['STANDARDS_ADMIN', 'AUTHENTICATION_PROVIDER_MANAGE'],
    [FEATURES.CLOUD, FEATURES.SELF_SERVICE_OAUTH],
    ['tenantStandards', 'authenticationProviders'],
  ],
])('the tree of %j with the features %j', (held, features, types) => {
  signInWith(held, features)
  // Flattens parent and children in display order, one level deep, which is as deep as the tree
  // goes.
  expect(listNodes().flatMap((node) => [node, ...node.items].map(({ type }) => type))).toEqual(types)
})

// The SIS case loses the student entries but keeps staff and role. No expected list holds a
// separator, although `listActions` returns one.
test.each([
  ['staff', [], ['STAFF', 'import_staff']],
  ['userManagement', [FEATURES.ROSTER.SIS], ['STAFF', 'import_staff', 'ROLE']],
  ['performanceBands', [], ['PERFORMANCE_BAND']],
  [undefined, [], []],
])('the menu of %s with the features %j', (type, features, offered) => {
  signInWith(['USER_MANAGE', 'ROLE_CRUD', 'PERFORMANCE_BANDS_CRUD'], features)
  expect(MenuItemFilter.filter(listActions(), { type }).map((action) => action.type)).toEqual(offered)
})
