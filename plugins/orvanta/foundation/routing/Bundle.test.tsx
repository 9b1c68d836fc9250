// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { beforeEach, expect, test, vi } from 'vitest'
import { root } from '#strings/root.ts'
import { lang } from '../locale/lang.ts'
import { Bundle, type BundleProps } from './Bundle.tsx'

// Without this flag React warns that the environment doesn't support act.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

let holder: HTMLElement
let show: (props: BundleProps<never>) => Promise<void>

// Each test gets a new root, so that no state of a Bundle carries over to the next one.
beforeEach(() => {
  holder = document.createElement('div')
  const root = createRoot(holder)
  // The async act also waits for promises that settle at once and for the state they set, so tests
  // can read the holder right after it.
  show = (props) => act(async () => root.render(<Bundle {...props} />))
})

const First = () => 'first'
const Second = () => 'second'

test.each([
  ['a module’s default export', { load: async () => ({ default: First, Second }) }, 'first'],
  ['a bare component', { load: async () => Second }, 'second'],
  [
    'the export that is picked',
    { load: async () => ({ default: First, Second }), onLoad: (module: { Second: unknown }) => module.Second },
    'second',
  ],
])('shows %s', async (_, props, text) => {
  await show(props as BundleProps<never>)
  expect(holder.textContent).toBe(text)
})

test('what a page shows hundreds of times is asked for once', async () => {
  const load = vi.fn(async () => First as never)
  const places = Array.from({ length: 300 }, (_, index) => `${index}`)
  // The outer load gives a component that draws 300 Bundles in one pass. Their effects run before
  // the shared promise settles, so the first calls load and the other 299 find its promise in
  // `coming`. That works only because they share one function, which is the key.
  await show({ load: async () => (() => places.map((place) => <Bundle key={place} load={load} />)) as never })
  expect(load).toHaveBeenCalledOnce()
  expect(holder.textContent).toBe('first'.repeat(300))
})

test('of two loads the one asked for last counts, whichever comes first', async () => {
  let finish = (_: never) => {}
  const slow = new Promise<never>((resolve) => {
    finish = resolve
  })
  await show({ load: () => slow, preloader: true })
  // The nine squares of the loading screen show that the first load is still pending.
  expect(holder.querySelectorAll('.square')).toHaveLength(9)
  // Another function runs the effect again, whose cleanup sets isCurrent to false for the slow
  // load. Its late result is remembered but not shown.
  await show({ load: async () => Second as never })
  await act(async () => finish(First as never))
  expect(holder.textContent).toBe('second')
})

test('a load that fails is told, with a way to try again', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const reload = vi.spyOn(location, 'reload').mockReturnValue()
  await show({ load: () => Promise.reject(new Error('no network')) })
  expect(holder.textContent).toContain('Check your connection')
  expect(reload).not.toHaveBeenCalled()
  holder.querySelector('button')?.click()
  expect(reload).toHaveBeenCalledOnce()
})

test('what opens above the page and can’t be loaded is closed, with a notice, and takes no room in the page', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  // The notice reads its texts from lang.core without the fallback that LoadFailure has.
  Object.assign(lang, root)
  const onFailure = vi.fn()
  await show({ load: () => Promise.reject(new Error('no network')), onFailure })
  expect(onFailure).toHaveBeenCalledOnce()
  expect(holder.textContent).toBe('')
  // The holder isn't attached to the document, so what is found here lies outside the page.
  expect(document.querySelector('.ov-notice.error')?.textContent).toContain('Check your connection')
})
