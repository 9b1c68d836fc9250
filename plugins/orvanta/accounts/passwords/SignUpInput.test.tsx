// @vitest-environment happy-dom
import { act, type ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { beforeEach, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'

// Has to run before the imports below, which are dynamic for that reason. A static import would be
// evaluated before this copy, and a module such as SIGNUP_ERRORS reads its texts from lang while
// it loads.
Object.assign(lang, texts)
const { ComponentFormContext } = await import('#ui-kit/elements/form/ComponentForm.tsx')
const { RegistrationError } = await import('./RegistrationError.ts')
const { SignUpInput } = await import('./SignUpInput.tsx')

beforeEach(() => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  vi.useFakeTimers()
})

/**
 * Mounts the element inside document.body and returns ways to act on its input. The message is
 * looked up anew on each call, because React adds and removes that node.
 */
function draw(element: ReactNode) {
  const container = document.body.appendChild(document.createElement('div'))
  const root = createRoot(container)
  act(() => root.render(element))
  const input = container.querySelector('input')!
  const type = (value: string) => settle(() => typeText(input, value))
  // React listens for focusout to call onBlur, and it does so at the root, so the event must
  // bubble.
  const leave = () => settle(() => input.dispatchEvent(new FocusEvent('focusout', { bubbles: true })))
  return { type, leave, message: () => container.querySelector('.help-block.error.active')?.textContent }
}

/**
 * Steps 150 ms ahead, past the default delay of 100 ms. The async form also lets the promises
 * inside validate settle before act ends, so the caller sees the finished state.
 */
const settle = (run: () => void) =>
  act(async () => {
    run()
    await vi.advanceTimersByTimeAsync(150)
  })

test('complains only of what was left wrong, and tells its form each time', async () => {
  const report = vi.fn()
  const validate = (value: string | boolean) => ({ valid: value === 'QQQX9', message: 'Five signs, please.' })
  const field = draw(
    <ComponentFormContext value={{ json: {}, report }}>
      <SignUpInput attrs={{ name: 'classCode' }} validate={validate} />
    </ComponentFormContext>,
  )
  // An empty value is wrong for this check, yet leaving an untouched field stays silent.
  await field.leave()
  expect(field.message()).toBeUndefined()
  // Four signs are wrong too, but a change event alone doesn't show it; the blur that follows
  // does.
  await field.type('QQQX')
  expect(field.message()).toBeUndefined()
  await field.leave()
  expect(field.message()).toBe('Five signs, please.')
  await field.type('QQQX9')
  expect(field.message()).toBeUndefined()
  expect(report.mock.lastCall).toEqual(['classCode', 'QQQX9', true])
})

test('a check that fails counts as a wrong value', async () => {
  const field = draw(<SignUpInput attrs={{ name: 'username' }} validate={() => Promise.reject(new Error('offline'))} />)
  await field.type('maya')
  await field.leave()
  expect(field.message()).toBe('Cannot validate username.')
})

// Nothing is typed here: the message comes from the context alone, which needs both rejected and a
// RegistrationError.
test('shows what the server has against the field', () => {
  const serverError = new RegistrationError({
    responseJSON: { fieldLevelErrorMsgKeys: { email: 'error.email.duplicate' } },
  })
  const field = draw(
    <ComponentFormContext value={{ json: {}, report: () => {}, rejected: true, serverError }}>
      <SignUpInput attrs={{ name: 'email' }} />
    </ComponentFormContext>,
  )
  expect(field.message()).toBe('The Email Address you provided is already in use.')
})
