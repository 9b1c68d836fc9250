// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { PictureInTurn } from './PictureInTurn.tsx'

test('an ordinary card shows its pictures while they come, and of hundreds the large ones are drawn one after the other', () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  vi.useFakeTimers()
  const root = createRoot(document.body)
  onTestFinished(() => {
    act(() => root.unmount())
    vi.useRealTimers()
    vi.unstubAllGlobals()
  })
  const countShown = () =>
    [...document.querySelectorAll('img')].filter(({ style }) => style.visibility !== 'hidden').length
  const show = (count: number) => {
    const names = Array.from({ length: count }, (_, index) => `${index}`)
    act(() => root.render(names.map((name) => <PictureInTurn key={name} alt={name} src={`/${name}`} />)))
    return countShown()
  }
  const load = (side: number, from: number, to?: number) =>
    act(() => {
      for (const picture of [...document.querySelectorAll('img')].slice(from, to)) {
        Object.defineProperties(picture, { naturalWidth: { value: side }, naturalHeight: { value: side } })
        picture.dispatchEvent(new Event('load'))
      }
    })
  const wait = (time: number) => act(() => void vi.advanceTimersByTime(time))
  expect(show(10)).toBe(10)
  wait(1000)
  expect(show(300)).toBeLessThan(50)
  load(100, 200)
  const withLight = countShown()
  expect(withLight).toBeGreaterThan(100)
  const missing = [...document.querySelectorAll('[data-unfinished]')].at(-1)!
  act(() => void missing.dispatchEvent(new Event('error')))
  expect(countShown()).toBe(withLight + 1)
  load(7000, 0, 200)
  wait(100)
  expect(countShown() - withLight).toBeLessThan(20)
  wait(10_000)
  expect([countShown(), document.querySelector('[data-unfinished]')]).toEqual([300, null])
})
