// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import type { PanelClass } from '../../panels/panelProps.ts'
import { PanelFocus, useKeyboard } from './useKeyboard.ts'
import type { WheelStore } from './WheelStore.ts'

// React warns about act in an environment that doesn't set this.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

/**
 * It has no field that takes the focus by itself, so PanelFocus must find its button.
 */
const Menu = Object.assign(() => <button type="button">Sign in</button>, { panelSize: 'large' }) as PanelClass
// biome-ignore lint/a11y/noAutofocus: as the sign-in has it
const Login = Object.assign(() => <input autoFocus />, { panelSize: 'large' }) as PanelClass

function Wheel({ panel: Panel }: { panel: PanelClass | false }) {
  // An empty store will do, for the hook reads it only when Escape is pressed.
  useKeyboard({} as WheelStore, Panel)
  return (
    <div className="wheel">
      {Panel && (
        <div className="rcsstg fade-appear">
          <Panel />
          <PanelFocus panel={Panel} />
        </div>
      )}
      <button type="button" className="lines-button" />
    </div>
  )
}

test('a panel has the keyboard, in its first field if it wants to be typed into, and the hub gets it back', () => {
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => act(() => root.unmount()))
  // One root renders all four steps, so a change from panel to panel never counts as closing. Only
  // the last step, from Menu to false, runs the cleanup that focuses the hub.
  const focused = [Menu, Login, Menu, false as const].map((panel) => {
    act(() => root.render(<Wheel panel={panel} />))
    // The elements in the panels have no class and show up by tag name, the hub's button by its
    // class.
    return document.activeElement?.className || document.activeElement?.localName
  })
  expect(focused).toEqual(['button', 'input', 'button', 'lines-button'])
})
