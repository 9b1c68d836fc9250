// @vitest-environment jsdom
import { act, useState } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import { usePanelFocus } from './takeFocus.ts'

/**
 * The panel is in the document only while it is open, and closes itself on an Escape that reaches
 * its own handler.
 */
function Page() {
  const [isOpen, setOpen] = useState(false)
  const panel = usePanelFocus<HTMLDivElement>(isOpen)
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        Poll
      </button>
      {isOpen && (
        <div
          ref={panel}
          id="panel"
          role="dialog"
          tabIndex={-1}
          onKeyDown={({ key }) => key === 'Escape' && setOpen(false)}
        />
      )}
    </>
  )
}

test('Escape closes a panel also while the button that has opened it still has the focus', async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
  document.body.innerHTML = '<div id="root"></div>'
  await act(async () => createRoot(document.getElementById('root')!).render(<Page />))
  const button = document.querySelector('button')!
  // The button isn't inside the panel, so a key sent from it can reach the panel only if the hook
  // passes it on.
  const press = (key: string) => act(async () => button.dispatchEvent(new KeyboardEvent('keydown', { key })))
  button.focus()
  await act(async () => button.click())
  // Only Escape is passed on, so another key leaves the panel open.
  await press('a')
  expect(document.getElementById('panel')).toBeTruthy()
  // The hook's listener on the button sends a new, bubbling Escape from the panel, which React
  // then hands to onKeyDown.
  await press('Escape')
  expect(document.getElementById('panel')).toBeNull()
})
