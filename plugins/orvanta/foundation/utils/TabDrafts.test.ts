// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { PageUser } from '../rest/PageUser.ts'
import { listBegun, TabDrafts } from './TabDrafts.ts'

const TEXT = 'Amara was ill today'

// Both storages are shared by the whole file and most tests use the key "maya maths", so a draft
// left behind would show up in the next test.
beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
})

/**
 * A new instance starts with an empty map, so it plays a new tab: what it returns was read from
 * storage.
 */
const openTab = () => new TabDrafts<string>('post', { staysOnDevice: true })

test('what was begun in a closed tab is there in the next one of its writer, and goes with their sign-in', () => {
  openTab().set('maya maths', TEXT)
  expect([openTab().get('maya maths'), openTab().get('luca maths')]).toEqual([TEXT, undefined])
  PageUser.id = 'luca'
  // The key is "begun/post/maya maths", whose third part begins with "maya " and not with "luca ",
  // so it isn't listed for luca.
  expect(listBegun()).toEqual([])
  PageUser.id = 'maya'
  for (const key of listBegun()) localStorage.removeItem(key)
  expect(openTab().get('maya maths')).toBeUndefined()
  PageUser.id = undefined
})

test('an open tab follows what another one writes on, and sends', () => {
  const [shown, written] = [openTab(), openTab()]
  const follower = vi.fn()
  shown.follow('maya maths', follower)
  // Browsers send storage events only to other documents. Both instances share one window here, so
  // the event is sent by hand.
  const tell = () => window.dispatchEvent(new StorageEvent('storage', { key: 'begun/post/maya maths' }))
  written.set('maya maths', TEXT)
  tell()
  written.delete('maya maths')
  tell()
  expect(follower.mock.calls).toEqual([[TEXT], [undefined]])
})

test('a form’s draft ends with its tab', () => {
  new TabDrafts<string>('form').set('maya maths', TEXT)
  expect(new TabDrafts<string>('form').get('maya maths')).toBe(TEXT)
  // Emptying the session storage stands for closing the tab.
  sessionStorage.clear()
  expect(new TabDrafts<string>('form').get('maya maths')).toBeUndefined()
})

test('on a full device a draft lasts as long as its page', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.stubGlobal('localStorage', {
    setItem() {
      throw new DOMException('', 'QuotaExceededError')
    },
  })
  const drafts = openTab()
  drafts.set('maya maths', TEXT)
  // The draft comes from this instance's own map, which `set` fills before it tries the storage.
  expect(drafts.get('maya maths')).toBe(TEXT)
  vi.unstubAllGlobals()
})
