// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { countPresses } from '#foundation/events/countPresses.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { mayLeavePage } from '#foundation/routing/guardLeaving.ts'
import { root as texts } from '#strings/root.ts'
import { OVAriaModal } from './OVAriaModal.tsx'

// Tells React that updates here run inside act; without it React warns at each one.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
// Fills the shared object in place, as the components read their labels from it while drawing.
Object.assign(lang, texts)

countPresses()

/**
 * Sends the events of one press. detail is the browser's count of presses in a row: 1 for a single
 * or first one, 2 for the second of a double one.
 */
const press = (target: Element, detail: number) =>
  act(async () => {
    const place = { bubbles: true, cancelable: true, detail }
    target.dispatchEvent(new PointerEvent('pointerdown', place))
    for (const type of ['mousedown', 'click']) target.dispatchEvent(new MouseEvent(type, place))
  })

test('words that were written in a dialog are asked for before the page below it goes', async () => {
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => act(async () => root.unmount()))
  await act(async () => root.render(<OVAriaModal active titleText="Report" isDirty={() => true} />))
  // Not awaited yet, as the promise settles only when the question has been answered further down.
  const leaving = mayLeavePage()
  // Lets React draw the question before its button is looked for.
  await act(async () => {})
  const { noBtn } = texts.core.confirmation
  const no = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === noBtn)
  await act(async () => no?.click())
  expect(await leaving).toBe(false)
})

test('Back still means the dialog after somebody has chosen to write on in it', async () => {
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => act(async () => root.unmount()))
  const covers: (() => void)[] = []
  // Keeps the covers in a list instead of the router, so the test can call the last one as Back
  // would. The function given back takes the cover out again.
  vi.spyOn(AppRouter, 'addCover').mockImplementation((close) => {
    covers.push(close)
    return () => void covers.splice(covers.indexOf(close), 1)
  })
  const handleExit = vi.fn()
  await act(async () => root.render(<OVAriaModal active titleText="Report" isDirty={() => true} onExit={handleExit} />))
  const { noBtn, yesBtn } = texts.core.confirmation
  // No comes first and must leave the dialog open with a cover, so that the second round can ask
  // again and be answered with yes.
  for (const answer of [noBtn, yesBtn]) {
    // Taken anew in each round, as the covers may have changed with the answer before.
    const close = covers.at(-1)!
    await act(async () => void close())
    const button = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === answer)
    // Checked before each answer, so in the second round it also proves that no didn't exit.
    expect(handleExit).not.toHaveBeenCalled()
    await act(async () => button?.click())
  }
  expect(handleExit).toHaveBeenCalledOnce()
})

test.each(['section button', '.ov-base-modal-underlay'])(
  'the second press of a double one that has opened a dialog does nothing at %s',
  async (selector) => {
    const root = createRoot(document.body.appendChild(document.createElement('div')))
    onTestFinished(() => act(async () => root.unmount()))
    // One spy serves as both exit and click handler, so a press counts whether it lands on the
    // button or on the underlay.
    const handle = vi.fn()
    const show = (active: boolean) =>
      act(async () =>
        root.render(
          <OVAriaModal active={active} titleText="Delete?" onExit={handle}>
            <button type="button" onClick={handle} />
          </OVAriaModal>,
        ),
      )
    await show(false)
    // The first press of the pair falls on the page, while the dialog isn't open yet.
    await press(document.body.firstElementChild!, 1)
    await show(true)
    await press(document.querySelector(selector)!, 2)
    expect(handle).not.toHaveBeenCalled()
    // A new single press at the same place does work, so the dialog ignored only the tail of the
    // double one.
    await press(document.querySelector(selector)!, 1)
    expect(handle).toHaveBeenCalledOnce()
  },
)
