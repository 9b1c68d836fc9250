// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { steerView } from '../../testing/steerView.ts'
import { Unhurried } from './Unhurried.tsx'

test('of long texts, only those that have come into view are drawn, and all for printing', async () => {
  const note = steerView()
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  const holder = document.body.appendChild(document.createElement('div'))
  const root = createRoot(holder)
  onTestFinished(() => {
    act(() => root.unmount())
    vi.unstubAllGlobals()
  })
  const texts = ['short', ...['a', 'b', 'c'].map((letter) => letter.repeat(5000))]
  act(() =>
    root.render(
      texts.map((text) => (
        <Unhurried key={text} length={text.length}>
          <p>{text}</p>
        </Unhurried>
      )),
    ),
  )
  const drawn = () => Array.from(holder.querySelectorAll('p'), ({ textContent }) => texts.indexOf(textContent))
  expect(drawn()).toEqual([0])
  act(() => note([{ target: holder.children[2]!, isIntersecting: true }]))
  expect(drawn()).toEqual([0, 2])
  act(() => void window.dispatchEvent(new Event('beforeprint')))
  expect(drawn()).toEqual([0, 1, 2, 3])
})
