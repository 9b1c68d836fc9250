// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { root } from '#strings/root.ts'
import { lang } from '../locale/lang.ts'
import { showError } from '../notices/showNotice.ts'
import { guardLeaving } from './guardLeaving.ts'
import { tellNewVersion } from './newVersion.ts'

Object.assign(lang, root)
// Called once for all tests here, as each call would add another listener.
tellNewVersion()

/**
 * `isOutdated` compares just this description, in the open page and in the fetched one.
 */
const pageOf = (build: string) => `<meta name="description" content="${build}">`
const told = () => document.querySelector('.ov-notices')?.textContent ?? ''
const loseAPiece = (there: () => Promise<Response>) => {
  document.head.innerHTML = pageOf('built on Monday')
  vi.stubGlobal('fetch', there)
  // The listener runs up to its first wait, so the error below is shown before the answer comes,
  // and an update has something to clear.
  dispatchEvent(new Event('vite:preloadError'))
  showError('The school can’t be reached.')
}

afterEach(() => {
  // `isTold` outlasts a test and only `onHidden` resets it, so a notice left open would silence
  // the next one.
  for (const close of document.querySelectorAll<HTMLElement>('.ov-notice .mod-icon')) close.click()
})

test.each([
  ['an updated school', async () => new Response(pageOf('built on Friday')), true],
  ['one that has lost it on its way', async () => new Response(pageOf('built on Monday')), false],
  ['one that can’t be reached', () => Promise.reject(new TypeError('offline')), false],
])('a piece of code that doesn’t come from %s', async (_, there, isUpdate) => {
  loseAPiece(there)
  await new Promise((done) => setTimeout(done))
  expect(told()).toMatch(isUpdate ? /^A new version is ready/ : /^The school/)
})

test('whoever has something to lose is asked first, and can come back to it', async () => {
  const reload = vi.spyOn(location, 'reload').mockReturnValue()
  // The first press is refused, so the notice has to come back for the second, which agrees.
  const answers = [false, true]
  const stop = guardLeaving(
    () => true,
    async () => answers.shift()!,
  )
  loseAPiece(async () => new Response(pageOf('built on Friday')))
  const press = async () => {
    await vi.waitFor(() => expect(told()).toContain('A new version'))
    document.querySelector<HTMLElement>('.ov-notice .button-secondary')!.click()
    await new Promise((done) => setTimeout(done))
  }
  await press()
  expect(reload).not.toHaveBeenCalled()
  await press()
  expect(reload).toHaveBeenCalledOnce()

  // The browser may still ask for the sake of an upload. Whoever stays then has their form guarded again.
  const isAsked = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }))
  // The mocked reload leaves the page standing with its guards given up. This event still passes
  // unasked, but its timeout takes that back, so a later one is asked about again.
  expect(isAsked()).toBe(false)
  await vi.waitFor(() => expect(isAsked()).toBe(true))
  stop()
})
