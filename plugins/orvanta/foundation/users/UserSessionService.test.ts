// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import type { Mail } from '#tenant-server/src/mail/outbox.ts'
import { PASSWORD } from '#tenant-server/src/testServer.ts'
import { openTestPage } from '../rest/testPage.ts'
import { UserSessionService } from './UserSessionService.ts'

// The token that loginDevice brings back is the only thing that carries over from the first
// sign-in: the logout between them ends that session, so the second one has to succeed without the
// password.
test('a device signs in with its password once and with its token from then on', async () => {
  await openTestPage()
  const { data } = await UserSessionService.loginDevice('teacher', PASSWORD, 'board-7', 'Board in room 7')
  expect(data).toMatchObject({ userLoginId: 'teacher', deviceId: 'board-7' })
  await UserSessionService.logout()
  // The service throws a bare string and no Error, which is why toBe can compare it.
  await expect(UserSessionService.getLoggedInUser()).rejects.toBe('NOT_LOGGED_IN')

  await UserSessionService.loginWithToken('teacher', 'board-7', data?.deviceAccessToken ?? '')
  await expect(UserSessionService.getLoggedInUser()).resolves.toMatchObject({ firstName: 'Maya' })
})

test.each([
  ['a wrong password', 'teacher', 'wrong', 'error.login.bad.credentials'],
  ['a student at the entrance for staff', 'student1', PASSWORD, 'error.login.wrong.role'],
])('turns away %s with the key of the message', async (_, login, password, key) => {
  const { go } = await openTestPage()
  await expect(UserSessionService.login(login, password, 'STAFF')).rejects.toBe(key)
  // A refusal is left to the caller, and the page isn't sent elsewhere.
  expect(go).not.toHaveBeenCalled()
})

// Needs no page: initialize only stores the list, and one matching code is enough.
test('knows the rights of the user that the page has told it', () => {
  UserSessionService.initialize({ permissions: ['USER_READ'] })
  expect(UserSessionService.hasPermission('CLASS_MANAGE', 'USER_READ')).toBe(true)
  expect(UserSessionService.hasPermission('CLASS_MANAGE')).toBe(false)
})

test('a forgotten password is replaced by the link of a mail', async () => {
  const mails: Mail[] = []
  await openTestPage('#!/forgot-password', { sendMail: (mail) => mails.push(mail) })
  await UserSessionService.sendPasswordFor('teacher@demo-school.example')
  // Takes the word characters after the path as the user and all up to the next blank as the key.
  // Without a mail both are empty, and the check below fails.
  const [, userId = '', resetKey = ''] = /reset-password\/(\w+)\/(\S+)/.exec(mails[0]?.text ?? '') ?? []

  await UserSessionService.validateResetKey(userId, resetKey)
  // A wrong key is refused, and neither check uses up the right one, which the reset still needs.
  await expect(UserSessionService.validateResetKey(userId, 'guessed')).rejects.toBe(
    'security.resetPassword.userInvalidResetParametersError',
  )
  // Eight characters with a digit, the shortest that isGoodPassword accepts.
  const newPassword = 'granite7'
  await UserSessionService.resetPassword({ userId, resetKey, newPassword, repeatNewPassword: newPassword })
  await expect(UserSessionService.login('teacher', newPassword, 'STAFF')).resolves.toMatchObject({ data: {} })
})
