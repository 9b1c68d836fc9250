// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { TYPESETTING } from '#foundation/utils/embeddedMath.ts'
import { root as texts } from '#strings/root.ts'
import { PrintFrame } from './PrintFrame.tsx'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
Object.assign(lang, texts)

async function show() {
  // The frame checks once a second and gives up after a minute; a fake clock lets tests pass that
  // time at once.
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  const print = vi.fn()
  // Acts as an owner that removes PrintFrame as soon as it is told that the frame is done.
  const done = vi.fn(() => root.render(null))
  // The frame opens only after the sign-in check has answered, which the async act waits for. Its
  // first check finds no wrapper yet, so the stubs below are in place before the next one.
  await act(async () => root.render(<PrintFrame printerUrl="about:blank" onEntityDidPrint={done} />))
  onTestFinished(() => act(() => root.unmount()))
  const page = document.querySelector('iframe')!.contentDocument!
  Object.assign(page.defaultView!, { print })
  // Tests change the status of this object in place, as the page holds the same one.
  const fonts = { status: 'loaded' }
  Object.defineProperty(page, 'fonts', { value: fonts })
  // With this element the page is ready, until a test takes something away.
  page.body.innerHTML = '<div class="spa"></div>'
  return { page, fonts, print, done }
}

const notice = () => document.querySelector('[role=alert]')?.textContent

test('prints only once formulas, fonts and long cards are there, under the page’s own name', async () => {
  const { page, fonts, print, done } = await show()
  document.title = 'Builder'
  page.title = 'Fractions'
  print.mockImplementation(() => document.title)
  page.documentElement.setAttribute(TYPESETTING, '')
  vi.advanceTimersByTime(2000)
  page.documentElement.removeAttribute(TYPESETTING)
  fonts.status = 'loading'
  vi.advanceTimersByTime(2000)
  expect(print).not.toHaveBeenCalled()
  fonts.status = 'loaded'
  page.body.insertAdjacentHTML('beforeend', '<span data-unfinished></span>')
  vi.advanceTimersByTime(2000)
  expect(print).not.toHaveBeenCalled()
  page.querySelector('[data-unfinished]')!.remove()
  // The check at 7000 ms prints and done follows 100 ms later, both within these two seconds.
  vi.advanceTimersByTime(2000)
  expect([print.mock.calls.length, done.mock.calls.length, notice()]).toEqual([1, 1, undefined])
  // The print stub returns the title it saw: the page's name during printing, and the old one
  // again afterwards.
  expect([print.mock.results[0]?.value, document.title]).toEqual(['Fractions', 'Builder'])
})

test('says so when the page never becomes ready, and lets its owner go on', async () => {
  const { page, print, done } = await show()
  page.body.innerHTML = ''
  // The check at 60,000 ms gives up and done follows at 60,100, so 61 seconds cover both.
  vi.advanceTimersByTime(61_000)
  expect([print.mock.calls.length, done.mock.calls.length]).toEqual([0, 1])
  expect(notice()).toContain('Printing did not work')
})

test('stays until the next print where the browser goes on before it has drawn the pages', async () => {
  const frames = () => document.querySelectorAll('iframe').length
  const slow = await show()
  // done unmounts PrintFrame; act makes its cleanup run before the frames are counted.
  act(() => vi.advanceTimersByTime(2000))
  expect([slow.done.mock.calls.length, frames()]).toEqual([1, 1])
  // It has drawn them once, and may be asked for another size.
  slow.page.defaultView!.dispatchEvent(new Event('afterprint'))
  expect(frames()).toBe(1)

  const { page, print } = await show()
  // Opening a new frame removes the one kept for drawing, so there is still only one.
  expect(frames()).toBe(1)
  // An afterprint during the call means that drawing is over, so this frame goes with its owner.
  print.mockImplementation(() => page.defaultView!.dispatchEvent(new Event('afterprint')))
  act(() => vi.advanceTimersByTime(2000))
  expect([print.mock.calls.length, frames()]).toEqual([1, 0])
})
