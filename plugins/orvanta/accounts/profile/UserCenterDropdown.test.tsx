// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { beforeEach, expect, test, vi } from 'vitest'
import { FEATURES } from '#foundation/constants/FEATURES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { UserSchema } from '#foundation/records/UserSchema.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { root as texts } from '#strings/root.ts'
import { UserCenterDropdown } from './UserCenterDropdown.tsx'

// The texts are copied before each test because the expected entries are the English words
// themselves.
beforeEach(() => {
  Object.assign(lang, texts)
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
})

/**
 * The user has to be in the store before the menu is drawn. Fields given by a test win over the
 * defaults, so a row can turn the teacher into a student. The container is attached to the
 * document because a detached element can't take the focus, and tests search in it alone, so menus
 * drawn by others don't matter.
 */
async function draw(user: object, isOpen = false) {
  UserStore.user = UserSchema({ id: 'u1', firstName: 'Maya', userType: 'STAFF', ...user })
  const container = document.body.appendChild(document.createElement('div'))
  await act(async () => createRoot(container).render(<UserCenterDropdown isOpen={isOpen} />))
  return container
}

// An empty string stands for a list entry without text. The student's row has none, even with a
// right that gives a teacher the Setup entry.
test.each([
  ['a teacher without further rights', {}, ['Edit profile', '', 'Log out']],
  ['who may read users', { permissions: ['USER_READ'] }, ['Edit profile', '', 'Setup', '', 'Log out']],
  [
    'who may only review products',
    { permissions: ['TENANT_CONFIGURATION_ADMIN'] },
    ['Edit profile', '', 'Setup', '', 'Log out'],
  ],
  ['who may see reports', { permissions: ['USAGE_REPORT'] }, ['Edit profile', '', 'Reports', '', 'Log out']],
  ['a student, whatever rights', { userType: 'STUDENT', permissions: ['USER_READ'] }, ['Edit profile', 'Log out']],
])('%s', async (_, user, entries) => {
  const menu = await draw(user)
  // The list is drawn only after this click. The entry that displays the user is left out of the
  // comparison.
  act(() => menu.querySelector<HTMLElement>('[name="user-center-avatar"]')!.click())
  const shown = [...menu.querySelectorAll('.user-profile > li:not(.user-profile-display)')]
  expect(shown.map((entry) => entry.textContent)).toEqual(entries)
})

// The isOpen prop sets the class on the container, while the list itself still waits for a click.
test('a host can mark the menu as open without showing it', async () => {
  const menu = await draw({}, true)
  expect(menu.querySelector('.user-center-container.open')).not.toBeNull()
  expect(menu.querySelector('.user-profile')).toBeNull()
})

test.each([
  [
    'Escape',
    (entry: HTMLElement) => entry.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true })),
  ],
  ['the choice of a picture', (entry: HTMLElement) => entry.click()],
])('after %s the focus is on the avatar again, from where the keyboard had opened the menu', async (_, leave) => {
  await AppConfig.init({ features: [FEATURES.CLOUD, FEATURES.ROSTER.TEACHER] })
  const menu = await draw({})
  const avatar = menu.querySelector<HTMLElement>('[name="user-center-avatar"]')!
  act(() => avatar.click())
  const entry = menu.querySelector<HTMLElement>('.user-profile button')!
  // Moves the focus into the list, as the keyboard would. When the list goes, its focused button
  // goes too, and without a deliberate step the focus would fall back to the body.
  entry.focus()
  // The void drops the boolean that dispatchEvent returns, as act expects a callback that returns
  // nothing or a promise.
  act(() => void leave(entry))
  expect(menu.querySelector('.user-profile')).toBeNull()
  expect(document.activeElement).toBe(avatar)
})
