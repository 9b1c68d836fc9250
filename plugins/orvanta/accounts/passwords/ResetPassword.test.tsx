// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { UserSessionService } from '#foundation/users/UserSessionService.ts'
import { root as texts } from '#strings/root.ts'
import { readResetLink } from './ResetPassword.tsx'
import { ResetPasswordForm } from './ResetPasswordForm.tsx'

Object.assign(lang, texts)

// Segments after the key are ignored, and a part that is absent becomes an empty text. The last
// address has nothing after the page's name, so the pattern doesn't match at all.
test.each([
  ['#!/reset-password/u1/k1/more', { userId: 'u1', key: 'k1' }],
  ['#!reset-password/u1/k1', { userId: 'u1', key: 'k1' }],
  ['#/reset-password/u1', { userId: 'u1', key: '' }],
  ['#!/reset-password', { userId: '', key: '' }],
])('%s', (hash, link) => {
  expect(readResetLink(hash)).toEqual(link)
})

// The first mock fails with an error that isn't the refusal of a link, so the form appears all the
// same. The second rejects with exactly that refusal, which must replace the form by the offer of
// a new link.
test('a link that couldn’t be asked for shows the form, and leads on to a new one once it is refused', async () => {
  vi.spyOn(UserSessionService, 'validateResetKey').mockRejectedValue(new TypeError('Failed to fetch'))
  vi.spyOn(UserSessionService, 'resetPassword').mockRejectedValue(
    'security.resetPassword.userInvalidResetParametersError',
  )
  const form = new ResetPasswordForm({ userId: 'u1', key: 'k1' })
  await form.render(document.body)
  const page = () => document.body.textContent
  await fillIn()
  await vi.waitFor(() => expect(page()).toContain('Send me a new link'))
  expect(page()).not.toContain('New password again')
  // Both tests draw into the same body, so a form left behind would be found by the queries of the
  // next one.
  form.destroy()
})

test('a student who has chosen a new password comes to where students sign in', async () => {
  vi.spyOn(UserSessionService, 'validateResetKey').mockResolvedValue()
  vi.spyOn(UserSessionService, 'resetPassword').mockResolvedValue({ userType: 'STUDENT' })
  const form = new ResetPasswordForm({ userId: 'u1', key: 'k1' })
  await form.render(document.body)
  await fillIn()
  // The dialog opens only after the mocked request has been answered, hence the wait. Closing it
  // is what leads on to the sign-in page.
  const confirm = await vi.waitUntil(() => document.querySelector<HTMLButtonElement>('[role=dialog] .button-primary'))
  confirm.click()
  await vi.waitFor(() => expect(location.hash).toBe('#!/login/role=student'))
  form.destroy()
})

async function fillIn(): Promise<void> {
  // The fields appear only once the check of the link has settled.
  await vi.waitFor(() => expect(document.body.textContent).toContain('New password again'))
  // The same value goes into both fields to meet the rule that they match. Writing to the elements
  // is enough, as the validator reads them directly.
  for (const input of document.querySelectorAll('input')) input.value = 'granite77'
  // It must bubble, because React listens at its root, and be cancelable for preventDefault to
  // work.
  document.querySelector('form')!.dispatchEvent(new Event('submit', { bubbles: true, cancelable: true }))
}
