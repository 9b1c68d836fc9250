// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { DeliverySettings } from './DeliverySettings.tsx'

Object.assign(lang, root)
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
  const start = () => {
    find('.button-primary').click()
    return onSubmit.mock.lastCall?.[0]
  }
  expect(start()).toMatchObject({ scored: true, timedMin: 600, navigateDisable: false, resubmitQuestions: false })
  act(() => find('[name=navigateQuestions]').click())
  expect(start()).toMatchObject({ navigateDisable: true, skipQuestions: true, resubmitQuestions: true })
  expect(find('[name=skipQuestions]').disabled).toBe(true)
  const pressWords = (name: string) =>
    act(() => find(`#${CSS.escape(find(`[name=${name}]`).getAttribute('aria-labelledby')!)}`).click())
  for (const name of ['scored', 'skipQuestions']) pressWords(name)
  expect(start()).toMatchObject({ scored: false, skipQuestions: true })
  act(() => page.unmount())
})
