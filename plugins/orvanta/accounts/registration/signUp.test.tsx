// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { root as texts } from '#strings/root.ts'
import { calcRegionHost } from './calcRegionHost.ts'
import { UserLocaleParser } from './UserLocaleParser.ts'

// Static imports are evaluated before any statement here, so the modules below are imported
// dynamically: lang must hold its texts before they are evaluated.
Object.assign(lang, texts)
const { RegistrationService } = await import('./RegistrationService.ts')
const { SIGN_UP_FIELDS, TEACHER_SIGN_UP_FIELDS } = await import('./SIGN_UP_FIELDS.ts')
const { GoogleRecaptcha } = await import('./GoogleRecaptcha.tsx')
const { SignUpRow } = await import('./SignUpRow.tsx')
const { TeacherSignUpForm } = await import('./TeacherSignUpForm.tsx')

// The spies sit on objects that the tests share, such as RegistrationService. Left in place, the
// answers faked for one test would serve the next.
afterEach(() => vi.restoreAllMocks())

// The service's answer tells whether a name is in use: true makes it invalid, false makes it
// valid.
test('names are asked about one at a time, and then only the present one', async () => {
  const first = withResolvers<boolean>()
  const ask = vi
    .spyOn(RegistrationService, 'validateUserName')
    .mockReturnValueOnce(first.promise)
    .mockResolvedValue(false)
  // All four checks start in one go, before any answer, as with somebody who types faster than the
  // server replies.
  const checks = ['te', 'teacher', 'teacher9', 'teacher99'].map(SIGN_UP_FIELDS.USERNAME.validate)
  // 'te' led to no request, and the two later names wait while the one about 'teacher' is open.
  expect(ask.mock.calls).toEqual([['teacher']])
  first.resolve(true)
  // The empty object matches any result: nothing is demanded for 'teacher9', which was overtaken
  // by 'teacher99' before its turn came.
  expect(await Promise.all(checks)).toMatchObject([{ valid: false }, { valid: false }, {}, { valid: true }])
  expect(ask.mock.calls).toEqual([['teacher'], ['teacher99']])

  // A check that fails must not bar anybody from signing up, so the name counts as valid.
  ask.mockRejectedValue(new Error('offline'))
  expect(await SIGN_UP_FIELDS.USERNAME.validate('teacher')).toMatchObject({ valid: true })
})

test('without the cloud a teacher may leave the address out, but not half of it', () => {
  expect(['', 'ida@school'].map(TEACHER_SIGN_UP_FIELDS.EMAIL.validate)).toMatchObject([
    { valid: true },
    { valid: false },
  ])
})

// The site is British, so 'en-uk' asks for the region already shown and gives nothing. 'en-GB'
// gives nothing because the sites have no GB, and 'fr-CH' because they have no CH. A bare 'en'
// means US and leads away, while 'nb' and 'en' are equal in quality, so the first one decides.
test.each([
  ['de;q=0.7, fr', 'https://fr.example'],
  ['fr-CH, fr;q=0.9', undefined],
  ['nb, en', 'https://no.example'],
  ['en-GB', undefined],
  ['en-uk', undefined],
  ['en', 'https://us.example'],
])('a visitor of the British site who asks for %s is shown %s', (header, site) => {
  const sites = Object.fromEntries(
    ['US', 'UK', 'FR', 'NO'].map((code) => [code, `https://${code.toLowerCase()}.example`]),
  )
  // Only the first range counts: 'fr' at 0.9 isn't tried after 'fr-CH' has found no site.
  expect(calcRegionHost(UserLocaleParser.parse(header)[0]!, 'uk.example', sites)).toBe(site)
})

test('a class code is put in capitals, but not in the middle of a word that a phone composes', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  const holder = document.body.appendChild(document.createElement('div'))
  const reactRoot = createRoot(holder)
  await act(async () => reactRoot.render(<SignUpRow field={SIGN_UP_FIELDS.CLASSCODE} />))
  const input = holder.querySelector('input')!
  // Waits 150 ms inside act, so that work the field puts off by a timer is done and drawn before
  // the next expectation.
  const settle = (event: Event) =>
    act(async () => {
      input.dispatchEvent(event)
      await new Promise((done) => setTimeout(done, 150))
    })
  const type = (value: string, isComposing: boolean) => {
    // React remembers the last value set through the element's own property and drops an input
    // event that brings no change. The setter of the prototype goes round that memory, so the
    // event counts as typing.
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(input, value)
    return settle(new InputEvent('input', { bubbles: true, isComposing }))
  }
  await type('math', true)
  expect(input.value).toBe('math')
  // React listens for focusout to call onBlur; a plain blur event doesn't bubble up to its root.
  await settle(new FocusEvent('focusout', { bubbles: true }))
  expect(input.value).toBe('MATH')
  await type('MATh', false)
  expect(input.value).toBe('MATH')
  await act(async () => reactRoot.unmount())
})

test('who signs up right after retyping the picture is signed up', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  // Held open until after the click on submit, which is the overlap that this test is about.
  const check = withResolvers<boolean>()
  vi.spyOn(RegistrationService, 'validateUserName').mockResolvedValue(false)
  vi.spyOn(RegistrationService, 'validateCaptcha').mockReturnValue(check.promise)
  const register = vi.spyOn(RegistrationService, 'register').mockResolvedValue(undefined as never)
  const holder = document.body.appendChild(document.createElement('div'))
  const reactRoot = createRoot(holder)
  const views = { isFreeSite: true, hasTeacherRegistration: true, hasStudentRegistration: true }
  const handlers = { onBackDidClick: vi.fn(), onRegister: vi.fn(), onRoleDidSelect: vi.fn() }
  await act(async () => reactRoot.render(<TeacherSignUpForm sourceSystem="" {...views} {...handlers} />))
  // In the order of the inputs in the form, without the checkboxes: each value is matched to its
  // input by index, so a field added or moved in the form shifts them.
  const typed = ['Ida', 'Lund', 'ida@school.example', 'ida.lund', 'Garden-house-7', 'Garden-house-7', 'K7PX2']
  const inputs = [...holder.querySelectorAll<HTMLInputElement>('input:not([type=checkbox])')]
  await act(async () => {
    for (const [index, input] of inputs.entries()) {
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(input, typed[index])
      input.dispatchEvent(new Event('input', { bubbles: true }))
    }
    for (const tick of holder.querySelectorAll<HTMLInputElement>('input[type=checkbox]')) tick.click()
  })
  // Leaving the last field, the one of the picture, comes before the click, as it would with a
  // mouse.
  await act(async () => inputs.at(-1)!.dispatchEvent(new FocusEvent('focusout', { bubbles: true })))
  await act(async () => holder.querySelector<HTMLElement>('[type=submit]')!.click())
  // The answer arrives only now; the sign-up has to wait for it rather than be refused or lost.
  await act(async () => check.resolve(true))
  await vi.waitFor(() => expect(handlers.onRegister).toHaveBeenCalled())
  expect(register).toHaveBeenCalledWith(expect.objectContaining({ username: 'ida.lund', captchaCode: 'K7PX2' }))
  await act(async () => reactRoot.unmount())
})

test('two reCAPTCHAs share one script, and each reports its own token and its end', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  // Nothing is really loaded. The test plays the script's part itself by setting the global and
  // calling the callback.
  const append = vi.spyOn(document.head, 'append').mockImplementation(() => {})
  const widgets: Record<string, (token?: string) => void>[] = []
  // push returns the new length, so the widgets get the ids 1 and 2. That is why the second one is
  // expected to be reset with 2.
  const service = { render: (_: Element, settings: (typeof widgets)[number]) => widgets.push(settings), reset: vi.fn() }
  const [onRespond, onExpired] = [vi.fn(), vi.fn()]
  const root = createRoot(document.createElement('div'))
  // Another key makes React unmount the old component and mount a new one, which must draw its own
  // widget.
  const draw = (key: number) =>
    act(async () =>
      root.render(<GoogleRecaptcha key={key} sitekey="site" onRespond={onRespond} onExpired={onExpired} />),
    )
  await draw(1)
  vi.stubGlobal('grecaptcha', service)
  // Called by the name under which the loaded script reports that it is ready.
  await act(async () => Reflect.get(window, 'OVGRECAPTCHA')())
  await draw(2)
  expect(append).toHaveBeenCalledOnce()
  expect(widgets).toMatchObject([{ sitekey: 'site' }, { sitekey: 'site' }])
  widgets[1]!.callback!('token')
  widgets[1]!['expired-callback']!()
  // The token reaches onRespond once; the expiry resets widget 2 and calls onExpired without
  // arguments.
  expect([onRespond.mock.calls, service.reset.mock.calls, onExpired.mock.calls]).toEqual([[['token']], [[2]], [[]]])
})
