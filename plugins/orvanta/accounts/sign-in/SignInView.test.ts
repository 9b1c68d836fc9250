// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { UserSessionService } from '#foundation/users/UserSessionService.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { root } from '#strings/root.ts'

// The view reads its titles and the legal copy from `lang` when it is made, so the texts are
// filled in before it is imported.
Object.assign(lang, root)
const { SignInView } = await import('./SignInView.tsx')

test('the form is busy until the page has taken over the sign-in, as its emptied fields ask for another', async () => {
  vi.spyOn(UserSessionService, 'login').mockResolvedValue({})
  const { promise: takenOver, resolve } = withResolvers<void>()
  // Stays pending until `resolve` is called, like a page that is still leaving.
  const begin = vi.fn(() => takenOver)
  const form = new SignInView({ loginSuccessCallback: begin })
  // Nothing has been rendered, so `form` is undefined and the check of the fields is skipped.
  const signingIn = form._tenantLogin('teacher', 'secret')
  await vi.waitFor(() => expect(begin).toHaveBeenCalled())
  expect(form.isSending).toBe(true)
  resolve()
  await signingIn
  expect(form.isSending).toBe(false)
})
