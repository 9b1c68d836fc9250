// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import { DropdownList } from './DropdownList.tsx'

// React's `act` warns about an unprepared environment without this flag.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
// `ChoiceList` reads its messages from `lang` while it renders, so the texts must be in place
// before the first draw.
Object.assign(lang, texts)

test('a list that is pressed before its options have come opens, and offers them once they are there', async () => {
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => act(async () => root.unmount()))
  const onSelect = vi.fn()
  // Both draws go to the same root, so the component keeps its state and the list opened in
  // between stays open.
  const draw = (data?: string[]) =>
    act(async () => root.render(<DropdownList aria-label="Bands" data={data} busy={!data} onSelect={onSelect} />))
  await draw()
  await act(async () => document.querySelector<HTMLElement>('button')!.click())
  // A busy list shows a spinner without text in place of the message for an empty one.
  expect(document.querySelector('[role="listbox"]')?.textContent).toBe('')
  await draw(['Three levels', 'Four levels'])
  const options = [...document.querySelectorAll<HTMLElement>('[role="option"]')]
  expect(options.map(({ textContent }) => textContent)).toEqual(['Three levels', 'Four levels'])
  await act(async () => options[1]!.click())
  expect(onSelect).toHaveBeenCalledWith('Four levels')
})
