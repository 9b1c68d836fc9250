// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import type { DeliveryForm } from '#assessment/model/deliveryForm.ts'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { DeliverySettings } from './DeliverySettings.tsx'

Object.assign(lang, root)
// Tells React that `act` is in use here; without it React warns about updates in tests.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

test('it hands over what it shows, touched or not, and navigating locks skipping and resubmitting on', () => {
  const onSubmit = vi.fn()
  const page = createRoot(document.body.appendChild(document.createElement('div')))
  act(() =>
    page.render(
      <DeliverySettings assessmentSettings={{ timedMin: 9000, resubmitQuestions: false }} onSubmit={onSubmit} />,
    ),
  )
  const find = (selector: string) => document.querySelector<HTMLInputElement>(selector)!
  // Presses the start button and returns the record from the latest submit.
  const start = () => {
    find('.button-primary').click()
    return onSubmit.mock.lastCall?.[0]
  }
  // Nothing has been touched yet: the stored 9000 comes back as 600, and settings that weren't
  // given have their defaults.
  expect(start()).toMatchObject({ scored: true, timedMin: 600, navigateDisable: false, resubmitQuestions: false })
  act(() => find('[name=navigateQuestions]').click())
  // `navigateDisable` is true when navigating is switched on. Resubmitting was stored as false and
  // becomes true with it.
  expect(start()).toMatchObject({ navigateDisable: true, skipQuestions: true, resubmitQuestions: true })
  expect(find('[name=skipQuestions]').disabled).toBe(true)
  // Clicks the words that name a switch, not the switch itself. The id is escaped because it may
  // hold characters that a selector would read as syntax.
  const pressWords = (name: string) =>
    act(() => find(`#${CSS.escape(find(`[name=${name}]`).getAttribute('aria-labelledby')!)}`).click())
  // The words of `scored` must switch it off, while those of the locked `skipQuestions` must
  // change nothing.
  for (const name of ['scored', 'skipQuestions']) pressWords(name)
  expect(start()).toMatchObject({ scored: false, skipQuestions: true })
  // Takes the form off the document, which the next test searches as a whole.
  act(() => page.unmount())
})

test.each<[string, DeliveryForm & { hasLevels?: boolean }, string[]]>([
  ['one way through the questions', {}, ['can’t be answered later', 'only with']],
  ['navigation', { navigateQuestions: true }, []],
  ['feedback, which gives another try at once', { showAnswerFeedback: true }, ['can’t be answered later']],
  ['levels, whose questions come back', { hasLevels: true }, []],
])('what can’t be done later is said with %s', (_, { hasLevels, ...changes }, hints) => {
  const page = createRoot(document.body.appendChild(document.createElement('div')))
  const assessmentSettings = { skipQuestions: true, resubmitQuestions: true, ...changes }
  act(() => page.render(<DeliverySettings {...{ assessmentSettings, hasLevels }} />))
  const shown = [...document.querySelectorAll('small')].map(({ textContent }) => textContent)
  // Compares the full list, so an extra hint fails as much as a missing one, and the order counts.
  expect(shown).toEqual(hints.map((hint) => expect.stringContaining(hint)))
  act(() => page.unmount())
})
