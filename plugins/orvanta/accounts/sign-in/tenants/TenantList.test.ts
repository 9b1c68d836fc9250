/*
 * Checks which addresses a tenant list accepts, how it treats a duplicate, and when it can be
 * saved. The cases type through the list's own methods, as the page does, and then look at the
 * entries or the saved JSON.
 */
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import { TenantList, validateUrl } from './TenantList.ts'

// The list reads its texts whenever it makes or checks an entry, so they must be there before the
// first list.
Object.assign(lang, texts)

/**
 * Types into the blank entry at the front. Acceptance puts a new blank one before it, so the next
 * call adds another address.
 */
function enter(list: TenantList, url: string) {
  const entry = list.entries[0]!
  list.onUrlChange(entry, url)
  list.confirm(entry)
  return entry
}

test.each([
  [' https://a.example:8080/school ', true],
  ['https://a.example/', false],
  ['https://a_b.example', false],
  ['https://a.example?x=1', false],
  ['ftp://a.example', false],
])('%j is an address: %s', (text, isValid) => {
  expect(validateUrl(text)).toBe(isValid)
})

test('an accepted address is selected; its twin stays open and changes nothing', () => {
  const list = new TenantList([])
  enter(list, 'https://a.example')
  const twin = enter(list, 'https://a.example ')
  expect(twin).toMatchObject({
    id: 0,
    editMode: true,
    validationMessage: texts.security.permissions.validation.duplicateUrl,
  })
  expect(list.entries.map(({ selected }) => Boolean(selected))).toEqual([false, true])
})

test('nothing is saved while an entry is at fault; then also what was typed without Enter', () => {
  const list = new TenantList([])
  // The entries are now blank, b, c: the newest accepted address comes first.
  const [last, middle] = [enter(list, 'https://c.example'), enter(list, 'https://b.example')]
  list.onUrlChange(middle, 'b')
  list.onUrlChange(last, 'c')
  expect(list.toSaved()).toBeUndefined()
  // Checking stops at the first bad address, so c is never reached and stays closed.
  expect([middle.editMode, last.editMode]).toEqual([true, false])

  list.onItemDelete(middle)
  list.onUrlChange(last, 'https://c.example')
  list.onUrlChange(list.entries[0]!, 'https://a.example')
  expect(JSON.parse(list.toSaved()!)).toMatchObject([
    { urlTitle: 'https://a.example' },
    { urlTitle: 'https://c.example' },
  ])
})
