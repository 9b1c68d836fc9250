// @vitest-environment happy-dom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'

const TEXT = 'Amara was ill today'

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
})

/** Pages that are gone hear nothing more. */
let endPage = () => {}

/** The page of a tab, which goes on with what the tab has `kept`. */
async function load(userId: string, kept: object = {}) {
  endPage()
  sessionStorage.clear()
  Object.assign(sessionStorage, kept)
  vi.resetModules()
  const { leaveDrafts } = await import('./leftDrafts.ts')
  const { PageUser } = await import('../rest/PageUser.ts')
  const { TabDrafts } = await import('./TabDrafts.ts')
  PageUser.id = userId
  endPage = () => {
    PageUser.id = undefined
  }
  leaveDrafts()
  const posts = new TabDrafts<string>('post')
  const hide = () => {
    window.dispatchEvent(Object.assign(new Event('pagehide'), { persisted: false }))
    return { ...sessionStorage }
  }
  return { posts, hide, read: () => posts.get(`${userId} maths`) }
}

async function begin() {
  const page = await load('maya')
  page.posts.set('maya maths', TEXT)
  return page
}

test('what was begun in a closed tab is there in the next one of its writer, and in no other', async () => {
  ;(await begin()).hide()
  expect((await load('luca')).read()).toBeUndefined()
  expect((await load('maya')).read()).toBe(TEXT)
  expect((await load('maya')).read()).toBeUndefined()
})

test('a text that was begun in each of two closed tabs comes back in two', async () => {
  const first = await begin()
  first.hide()
  const second = await load('maya')
  second.posts.set('maya maths', 'Another')
  second.hide()
  expect([(await load('maya')).read(), (await load('maya')).read()].sort()).toEqual([TEXT, 'Another'])
})

test('a tab that is loaded again keeps its text to itself, unless another has gone on with it meanwhile', async () => {
  const kept = (await begin()).hide()
  const again = await load('maya', kept)
  expect([again.read(), localStorage.length]).toEqual([TEXT, 0])
  const left = again.hide()
  expect((await load('maya')).read()).toBe(TEXT)
  expect((await load('maya', left)).read()).toBeUndefined()
})

test('a tab that is loaded again on a full device leaves no copy there of what it goes on with', async () => {
  const page = await begin()
  page.posts.set('maya history', 'Too long for the device')
  const device = localStorage
  const setItem = (key: string, text: string) => {
    if (text.includes('Too long')) throw new DOMException('', 'QuotaExceededError')
    device.setItem(key, text)
  }
  vi.stubGlobal('localStorage', { setItem })
  const kept = page.hide()
  vi.unstubAllGlobals()
  const again = await load('maya', kept)
  const texts = [again.read(), again.posts.get('maya history')]
  expect([...texts, localStorage.length]).toEqual([TEXT, 'Too long for the device', 0])
})

test('a text waits for its writer when somebody else, who has signed in, loads its tab again and closes it', async () => {
  const luca = await load('luca', (await begin()).hide())
  expect(luca.read()).toBeUndefined()
  luca.hide()
  expect((await load('maya')).read()).toBe(TEXT)
})

test('a window that a page has opened leaves no copy of what is posted there', async () => {
  await begin()
  vi.stubGlobal('opener', window)
  onTestFinished(() => void vi.unstubAllGlobals())
  const opened = await load('maya', { ...sessionStorage })
  opened.hide()
  expect([opened.read(), localStorage.length]).toEqual([undefined, 0])
})

test('a text that goes on after a sign-out has failed is there in the next tab as it was last', async () => {
  const page = await begin()
  const { leave, stay } = await import('./leftDrafts.ts')
  leave()
  stay()
  page.posts.set('maya maths', `${TEXT} again`)
  page.hide()
  expect((await load('maya')).read()).toBe(`${TEXT} again`)
})

test('whoever signs out leaves no text on the device', async () => {
  const page = await begin()
  endPage()
  page.hide()
  expect(Object.keys(localStorage)).toEqual([])
})
