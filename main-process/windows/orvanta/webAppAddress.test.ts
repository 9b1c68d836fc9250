/*
 * Checks how webAppAddress builds an address from a school, a route or a whole address, and where
 * it puts the language.
 */
import { beforeAll, expect, test } from 'vitest'
import { setApplication } from '#common/shell/application.ts'
import { MemoryShell } from '#main-process/testing/memoryShell.ts'
import { webAppAddress } from './webAppAddress.ts'

beforeAll(() => {
  // The locale 'de-DE' is what makes the expected addresses end in "lang=de".
  const { app, windows } = new MemoryShell({ locale: 'de-DE' }).shell
  setApplication({ info: app.info, windows })
})

// Without a query the language goes to the very end, even behind a route after "#!". With one, as
// in "?x=1#!/in", it joins the query before the "#", and an address that already names a language
// stays as it is.
test.each([
  ["a school's", { tenant: 'https://hill.example', route: '' }, 'https://hill.example/orvanta?lang=de'],
  [
    'one that is whole already',
    { tenant: 'https://hill.example/orvanta/', route: '' },
    'https://hill.example/orvanta/?lang=de',
  ],
  ['the school on this computer', { tenant: 'http://localhost:4100', route: '' }, 'http://localhost:4100?lang=de'],
  ['a route', { tenant: 'https://hill.example', route: 'drive' }, 'https://hill.example/orvanta#!/drive?lang=de'],
  [
    'a route in the path',
    { tenant: 'https://hill.example', route: 'signup', urlRouter: true },
    'https://hill.example/orvanta/signup?lang=de',
  ],
  [
    'the local copy',
    { route: 'lesson-builder-offline/7' },
    'file:///app/plugins/orvanta/index.html?lang=de&ovdURL=true#!/lesson-builder-offline/7',
  ],
  [
    'one that names its language',
    { orVantaURL: 'https://a.example/?x=1&lang=fr', route: '' },
    'https://a.example/?x=1&lang=fr',
  ],
  ['one with a query', { orVantaURL: 'https://a.example/?x=1#!/in', route: '' }, 'https://a.example/?x=1&lang=de#!/in'],
])('the address of %s', (_, place, address) => {
  expect(webAppAddress(place)).toBe(address)
})
