// @vitest-environment happy-dom
import { useState } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import { goToNextOption } from './goToNextOption.ts'

/** Two options, of which the second may be empty, and a third at most. */
function Options({ texts, canAdd }: { texts: string[]; canAdd: boolean }) {
  const [shown, setShown] = useState(texts)
  // Undefined stands for "none can be added", either by `canAdd` or because three are shown. The
  // handler then leaves Enter alone behind the last option.
  const add = canAdd && shown.length < 3 ? () => setShown([...shown, 'New']) : undefined
  return (
    <ul onKeyDownCapture={(event) => goToNextOption(event, add)}>
      {shown.map((text, index) => (
        <li key={text} className="option-content">
          <input id={String(index + 1)} defaultValue={text} />
        </li>
      ))}
    </ul>
  )
}

// `from` and `to` are the ids of the inputs, counted from 1. In the fourth case Enter in input 2
// adds "New", which becomes input 3 and gets the focus. In the next two the focus stays on 2 and
// the key is still swallowed, so `makesLine` is false.
test.each<[string, from: number, KeyboardEventInit, string[], canAdd: boolean, to: string, makesLine: boolean]>([
  ['Enter leads to the next option', 1, {}, ['A', 'B'], true, '2', false],
  ['but not where it ends a composed word', 1, { isComposing: true }, ['A', 'B'], true, '1', true],
  ['nor in Safari, which tells of it after the word', 1, { keyCode: 229 }, ['A', 'B'], true, '1', true],
  ['behind the last one it adds another', 2, {}, ['A', 'B'], true, '3', false],
  ['but none behind an empty one', 2, {}, ['A', ' '], true, '2', false],
  ['nor while the key is held down', 2, { repeat: true }, ['A', 'B'], true, '2', false],
  ['and where none can be added it makes a line', 2, {}, ['A', 'B'], false, '2', true],
])('%s', (_, from, init, texts, canAdd, to, makesLine) => {
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  // Rendering is otherwise put off, and the field looked up next would not be there yet.
  flushSync(() => root.render(<Options {...{ texts, canAdd }} />))
  const field = document.getElementById(String(from))!
  field.focus()
  // `dispatchEvent` returns false once a handler has called `preventDefault`, so true means that
  // the browser may still make its line.
  const wasLeft = field.dispatchEvent(
    new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true, ...init }),
  )
  expect([document.activeElement?.id, wasLeft]).toEqual([to, makesLine])
  // Takes the inputs out of the document, so that ids 1 to 3 are free for the next case.
  root.unmount()
})
