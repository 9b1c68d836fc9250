// @vitest-environment jsdom
import { act, type ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { steerView } from '../../testing/steerView.ts'
import { Unhurried, UnhurriedList, UnhurriedRow } from './Unhurried.tsx'

// React expects this flag wherever act is used, and warns without it.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
const note = steerView()

function open() {
  const holder = document.body.appendChild(document.createElement('div'))
  const root = createRoot(holder)
  onTestFinished(() => act(() => root.unmount()))
  // Reports the child at this place as being in view. Places keep their meaning because each text
  // or row has one element directly in the holder, whether it is drawn or still waits.
  const come = (place: number) => act(() => note([{ target: holder.children[place]!, isIntersecting: true }]))
  return { holder, come, show: (content: ReactNode) => act(() => root.render(content)) }
}

test('of long texts, only those that have come into view are drawn, and all for printing', async () => {
  const { holder, come, show } = open()
  // The first text has 5 letters and is drawn at once; the others have 5000, more than the limit
  // of 1000, and wait.
  const texts = ['short', ...['a', 'b', 'c'].map((letter) => letter.repeat(5000))]
  show(
    texts.map((text) => (
      <Unhurried key={text} length={text.length}>
        <p>{text}</p>
      </Unhurried>
    )),
  )
  const drawn = () => Array.from(holder.querySelectorAll('p'), ({ textContent }) => texts.indexOf(textContent))
  expect(drawn()).toEqual([0])
  come(2)
  expect(drawn()).toEqual([0, 2])
  act(() => void window.dispatchEvent(new Event('beforeprint')))
  expect(drawn()).toEqual([0, 1, 2, 3])
})

test('what waits within a long text is printed with it', () => {
  const { holder, show } = open()
  show(
    <Unhurried length={5000}>
      <Unhurried length={5000}>inner</Unhurried>
    </Unhurried>,
  )
  // The inner text is only mounted while the outer one is being drawn for paper, so it has missed
  // the event and must be drawn at once by itself.
  act(() => void window.dispatchEvent(new Event('beforeprint')))
  expect(holder.textContent).toBe('inner')
})

test('of an endless list, the beginning is drawn, what comes into view, and what was worked on', () => {
  const { holder, come, show } = open()
  const work = (current?: string, names = 'abcdef') =>
    show(
      <UnhurriedList>
        {[...names].map((name) => (
          <UnhurriedRow key={name} length={400_000} isCurrent={name === current}>
            <p>{name}</p>
          </UnhurriedRow>
        ))}
      </UnhurriedList>,
    )
  // The list draws 1,000,000 letters at once: "a" and "b" take 800,000, and "c" would make it
  // 1,200,000, so it waits, as do the rows after it.
  work()
  expect(holder.textContent).toBe('ab')
  come(3)
  // The row "f" is drawn because somebody works on it, and must stay when the next call takes that
  // away.
  work('f')
  work()
  expect(holder.textContent).toBe('abdf')
  // Without "a" and "b", their 800,000 letters are given back, so both are drawn at once when they
  // return. "c" still waits, as a row takes its share only when it is mounted.
  work('', 'cdef')
  work()
  expect(holder.textContent).toBe('abdf')
})
