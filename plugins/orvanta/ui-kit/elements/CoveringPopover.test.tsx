// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { root as texts } from '#strings/root.ts'
import { OVAriaModal } from '../modals/OVAriaModal.tsx'
import { Combobox } from './choices/Combobox.tsx'
import { DropdownList } from './choices/DropdownList.tsx'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
Object.assign(lang, texts)

const props = { 'aria-label': 'Grade', data: ['Grade 1', 'Grade 2'] }

test.each([
  ['a list', <DropdownList key="list" {...props} />, 'button'],
  ['a field with proposals', <Combobox key="field" {...props} />, 'input'],
])(
  'Back closes %s that is open, and not the dialog around it, which has to be answered',
  async (_, choice, control) => {
    const root = createRoot(document.body.appendChild(document.createElement('div')))
    // Unmounts even after a failed expectation, or the next case could find this dialog and its
    // control in the document.
    onTestFinished(() => act(async () => root.unmount()))
    const covers = new Set<() => void>()
    // Stands in for the router: the set holds the close functions of whatever Back would close at
    // that moment, and each leaves it through the function returned here.
    vi.spyOn(AppRouter, 'addCover').mockImplementation((close) => {
      covers.add(close)
      return () => void covers.delete(close)
    })
    const handleExit = vi.fn()
    await act(async () =>
      root.render(
        <OVAriaModal active escapeExits={false} titleText="Report" onExit={handleExit}>
          {choice}
        </OVAriaModal>,
      ),
    )
    const isListed = () => document.querySelector('[role="option"]') !== null
    /** Tells whether a mouse's Back button would take the focus from the field. */
    const pressBack = () =>
      document.body.dispatchEvent(new MouseEvent('mousedown', { button: 3, bubbles: true, cancelable: true }))
    // The open dialog itself adds no cover. The last value is what `dispatchEvent` returns: true
    // as long as no listener has prevented the press.
    expect([covers.size, isListed(), pressBack()]).toEqual([0, false, true])

    await act(async () => document.querySelector<HTMLElement>(`[role="dialog"] ${control}`)!.click())
    // The open list is now the one cover, and the press is prevented, so the focus stays in the
    // field.
    expect([covers.size, isListed(), pressBack()]).toEqual([1, true, false])

    // Does what Back would do, by calling the only registered close function.
    await act(async () => [...covers][0]!())
    // The press passes again, as the listener goes with the list.
    expect([covers.size, isListed(), pressBack()]).toEqual([0, false, true])
    expect(handleExit).not.toHaveBeenCalled()
  },
)
