// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { readCookie, writeCookie } from '#foundation/utils/cookies.ts'
import { keepCookiesInMemory } from './Overrides.ts'

test('cookies are kept in order, whole, and only in the page', () => {
  const page = { cookie: '', clearCookies: () => {} }
  keepCookiesInMemory(page)
  page.cookie = 'view=grid; path=/'
  page.cookie = 'sort=a=z'
  page.cookie = 'view=list; path=/'
  // Setting view again keeps its first place, as a Map does, and sort keeps a=z because only the
  // first = ends the name.
  expect(page.cookie).toBe('view=list; path=/;sort=a=z')
  page.clearCookies()
  expect(page.cookie).toBe('')
})

test('the web application finds its cookies there', () => {
  // The property defined on the document itself hides the cookie accessor it inherits.
  keepCookiesInMemory(document)
  writeCookie('view', 'grid', 1)
  writeCookie('size', '2', 1)
  expect([readCookie('view'), readCookie('size')]).toEqual(['grid', '2'])
})
