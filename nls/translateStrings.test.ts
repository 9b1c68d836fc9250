/*
 * Compares a translation of two entries with the whole English tree, so a text that gets lost on
 * the way fails the test, too.
 */
import { expect, test } from 'vitest'
import { english } from './english.ts'
import { translateStrings } from './translateStrings.ts'

test('a translation is complete: what it lacks stays English', () => {
  // An entry in `texts` applies wherever that English text stands, here in the menu and as the
  // intro's `cancel`; one in `keys` names a single place by its path.
  const german = translateStrings({ texts: { Quit: 'Beenden' }, keys: { 'errors.login.usernameEmpty': 'Name fehlt.' } })
  const { menu } = english.components.panels.MenuList
  expect(german).toEqual({
    ...english,
    components: {
      ...english.components,
      panels: {
        ...english.components.panels,
        MenuList: { ...english.components.panels.MenuList, menu: { ...menu, quit: 'Beenden' } },
        startup: {
          ...english.components.panels.startup,
          intro: { ...english.components.panels.startup.intro, cancel: 'Beenden' },
        },
      },
    },
    errors: { ...english.errors, login: { ...english.errors.login, usernameEmpty: 'Name fehlt.' } },
  })
})
