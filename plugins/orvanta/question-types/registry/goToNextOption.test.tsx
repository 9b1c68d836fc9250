// @vitest-environment happy-dom
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import { goToNextOption } from './goToNextOption.ts'

test.each<[string, KeyboardEventInit, string]>([
  ['Enter leads to the next option', {}, 'B'],
  ['but not where it ends a composed word', { isComposing: true }, 'A'],
  ['nor in Safari, which tells of it after the word', { keyCode: 229 }, 'A'],
])('%s', (_, init, expected) => {
  const holder = document.body.appendChild(document.createElement('div'))
  const options = ['A', 'B'].map((id) => (
    <li key={id} className="option-content">
      <input id={id} />
    </li>
  ))
  const root = createRoot(holder)
  flushSync(() => root.render(<ul onKeyDownCapture={goToNextOption}>{options}</ul>))
  const [first] = holder.querySelectorAll('input')
  first!.focus()
  first!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, ...init }))
  expect(document.activeElement?.id).toBe(expected)
  root.unmount()
})
