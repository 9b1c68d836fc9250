// @vitest-environment jsdom
import { act, useRef } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { steerView } from '../../testing/steerView.ts'
import { useInView } from './useInView.ts'

// React expects this flag where `act` is used, and warns about it otherwise.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)

function Row({ stay }: { stay: boolean }) {
  const row = useRef<HTMLParagraphElement>(null)
  return <p ref={row}>{String(useInView(row, stay))}</p>
}

const note = steerView()

test.each([true, false])('what comes into view and leaves it at once was seen: %s', (stay) => {
  const holder = document.createElement('div')
  const root = createRoot(holder)
  onTestFinished(() => act(() => root.unmount()))
  act(() => root.render(<Row stay={stay} />))
  const target = holder.firstElementChild!
  // Both entries come in one call, so the row works out two updates in turn: the second gives
  // `false || (stay && true)`, which is `stay` itself, and that is the text expected.
  act(() =>
    note([
      { target, isIntersecting: true },
      { target, isIntersecting: false },
    ]),
  )
  expect(holder.textContent).toBe(String(stay))
})
