// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { GOOGLE_DRIVE_APP_CONSTANTS } from '#drive/google/GOOGLE_DRIVE_APP_CONSTANTS.ts'
import { GoogleDriveAppService } from '#drive/google/GoogleDriveAppService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { removeCookie, writeCookie } from '#foundation/utils/cookies.ts'
import { root as texts } from '#strings/root.ts'
import { TenantChoice } from './TenantChoice.ts'

// Fills the shared lang object before the tests run, so that code reading it finds real texts.
Object.assign(lang, texts)
const { OV_COOKIE_TENANT_URLS, OV_GDRIVE_TENANT } = GOOGLE_DRIVE_APP_CONSTANTS
// A leftover named school would win the selection in later tests. The list of remembered ones
// needs no removal, since open() overwrites it.
afterEach(() => {
  removeCookie(OV_GDRIVE_TENANT)
  vi.restoreAllMocks()
})

const address = (name: string) => `https://${name}.example`
const namesOf = ({ rows }: TenantChoice) => rows.map(({ url }) => new URL(url).hostname.split('.')[0]).join(' ')

/** The last of the remembered ones was used last. */
async function open(remembered: string) {
  // A higher age means used later: 'a b c' gives a 1, b 2 and c 3.
  const rows = remembered.split(' ').map((name, index) => ({ url: address(name), age: index + 1 }))
  writeCookie(OV_COOKIE_TENANT_URLS, JSON.stringify(rows))
  vi.spyOn(GoogleDriveAppService, 'getFreeSite').mockResolvedValue(address('free'))
  const check = vi
    .spyOn(GoogleDriveAppService, 'checkValidTenant')
    .mockImplementation(async (url) => url !== address('off'))
  const choice = new TenantChoice()
  await choice.start('')
  return { choice, check }
}

// The school used last moves to the front and the free site is appended. A refused one stays in
// its place but is still selected, a free site already remembered is not listed twice, and five
// remembered schools leave no room for it.
test.each([
  ['a b c', 'c a b free', 'c'],
  ['a b off', 'a b off free', 'off'],
  ['free a', 'a free', 'a'],
  ['a b c d e', 'e a b c d', 'e'],
])('the remembered schools %s are listed as %s', async (remembered, listed, selected) => {
  const { choice } = await open(remembered)
  expect(namesOf(choice)).toBe(listed)
  expect(choice.selectedTenant).toMatchObject({ url: address(selected), valid: selected !== 'off' })
})

test('a named school comes before the one used last', async () => {
  writeCookie(OV_GDRIVE_TENANT, address('a'))
  expect((await open('a b')).choice.selectedUrl).toBe(address('a'))
})

test('only a web address that has the app is added, in the place of the oldest of five', async () => {
  const { choice, check } = await open('a b c d e')
  // start() has already made checks, which would spoil the next assertion.
  check.mockClear()
  expect(await choice.addTenantOnVerify('javascript:alert(1)')).toBe(false)
  expect(check).not.toHaveBeenCalled()
  expect(await choice.addTenantOnVerify(address('off'))).toBe(false)
  // The failed attempt also clears the earlier selection, e.
  expect(choice.selectedTenant).toBeUndefined()
  expect(await choice.addTenantOnVerify(`${address('new')}/orvanta/#!/drive`)).toBe(true)
  expect(choice.selectedUrl).toBe(address('new'))
  // A fresh TenantChoice shows that the list was stored. The oldest, a, has gone, and the added
  // address was cut down to its origin.
  expect(namesOf(new TenantChoice())).toBe('e b c d new')
})
