// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { BaseComponent } from '#foundation/components/BaseComponent.tsx'
import { FEATURES } from '#foundation/constants/FEATURES.ts'
import { Localization } from '#foundation/locale/Localization.ts'
import { UserSchema } from '#foundation/records/UserSchema.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ClassContextHolder } from './ClassContextHolder.ts'
import { findPageItem } from './findPageItem.ts'
import { HeaderNavigation } from './HeaderNavigation.tsx'

const { SMALL, LARGE } = BaseComponent.RESOLUTION
/**
 * Rows that pass fewer features show which pages depend on them.
 */
const EVERYTHING = [FEATURES.CLOUD, FEATURES.MARKETPLACE.STOREFRONT, FEATURES.REGISTRATION.TEACHER]
const teacher = UserSchema({ id: '1', userType: 'STAFF', permissions: ['CLASS_MANAGE'] })
const student = UserSchema({ id: '2', userType: 'STUDENT', permissions: ['STUDENT_CLASS_JOIN'] })

beforeEach(() => Localization.initialize('en-US'))

// Without cloud a teacher keeps only Classes, as Home and Drive need it and the storefront needs
// both cloud and marketplace. Home and Marketplace are also closed to students. The product page
// is never listed, since its `visible` is false.
test.each([
  ['a visitor', null, LARGE, EVERYTHING, 'Home Marketplace'],
  ['a visitor on a phone', null, SMALL, EVERYTHING, 'Home Marketplace Sign in Sign up'],
  ['a teacher', teacher, LARGE, EVERYTHING, 'Home Classes Drive Marketplace'],
  ['a teacher without a marketplace', teacher, LARGE, [FEATURES.CLOUD], 'Home Classes Drive'],
  ['a teacher of a school without cloud', teacher, LARGE, [FEATURES.MARKETPLACE.STOREFRONT], 'Classes'],
  ['a student', student, LARGE, EVERYTHING, 'Classes Drive'],
])('%s gets the pages that are meant for them', async (_, user, resolution, features, names) => {
  // Permissions are read from UserStore, not from the user handed to getHeaders. They and the
  // features must be set before the items are made, because `accessible` is settled then.
  UserStore.user = user
  BaseComponent.pageResolution = resolution
  await AppConfig.init({ features })
  const { navigationItems } = await HeaderNavigation.getHeaders(user)
  // An item without `visible` counts as shown, and a function is asked now, after the resolution
  // was set.
  const shown = navigationItems.filter(({ visible = true }) => (typeof visible === 'function' ? visible() : visible))
  expect(shown.map(({ name }) => name).join(' ')).toBe(names)
})

test('visitors sign in and up in the masthead, unless the screen is small', async () => {
  UserStore.user = null
  // FREE_SITE changes the sign-up text, which is chosen while the items are made.
  await AppConfig.init({ features: [...EVERYTHING, FEATURES.FREE_SITE] })
  const { mastHeadItems } = await HeaderNavigation.getHeaders()
  // A function, so that the same items are asked again after the resolution has changed.
  const shown = () =>
    mastHeadItems.filter(({ visible }) => typeof visible === 'function' && visible()).map(({ name }) => name)
  BaseComponent.pageResolution = LARGE
  expect(shown()).toEqual(['Sign in', 'Sign up for free'])
  BaseComponent.pageResolution = SMALL
  expect(shown()).toEqual([])
})

test('a product belongs to the marketplace, and the class page tells which class is used', async () => {
  UserStore.user = teacher
  await AppConfig.init({ features: EVERYTHING })
  const { navigationItems } = await HeaderNavigation.getHeaders(teacher)
  const nameAt = (path: string) => findPageItem(navigationItems, path)?.name
  // The product item names the marketplace as its parent, so a product's address yields
  // 'Marketplace'. No item covers '/planner'.
  expect([nameAt('/'), nameAt('/product/itemId=17'), nameAt('/class/7b'), nameAt('/planner')]).toEqual([
    'Home',
    'Marketplace',
    'Classes',
    undefined,
  ])
  const change = findPageItem(navigationItems, '/class')?.config?.['class:changed']
  change?.({ item: { type: 'SECTION', id: '7b' } })
  // Only a SECTION sets the shared class, so this event must leave '7b' in place.
  change?.({ item: { type: 'FOLDER', id: 'other' } })
  expect(ClassContextHolder.classContext).toBe('7b')
})
