/*
 * Checks how RegistrationError sorts the answer to a refused sign-up into codes and texts, first
 * with a full refusal and then with answers that are missing, plain text or unreadable.
 */
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'

Object.assign(lang, root)
/**
 * Loaded here because static imports run before the rest of a module, which would be before lang
 * has its texts.
 */
const { RegistrationError } = await import('./RegistrationError.ts')
const TAKEN = 'The User Name you entered already exists.'

test('a refusal tells what is wrong with the form and with its fields', () => {
  const error = new RegistrationError({
    responseJSON: {
      errorMsgKeys: ['security.login.alreadyExistsError', 'user.username.already.taken', 'error.of.tomorrow'],
      fieldLevelErrorMsgKeys: [{ username: 'error.email.duplicate' }, { username: 'user.username.already.taken' }],
    },
  })
  // The general code about an existing account is gone, while the unknown one is kept as a code.
  expect(error.formLevelCodes).toEqual(['user.username.already.taken', 'error.of.tomorrow'])
  // The unknown code has no text, so only one message is left of the two codes.
  expect(error.getFormErrors()).toEqual([TAKEN])
  expect([error.getFieldMessage('username'), error.getFieldMessage('email')]).toEqual([TAKEN, undefined])
})

// The first case shows that a 404 is decided by its status alone, as the codes in its body are
// ignored.
test.each([
  ['a missing service', { status: 404, responseText: '{"errorMsgKeys":["x y"]}' }, ['service.not.found']],
  ['an answer as text', { responseText: '{"errorMsgKeys":["Internal Error "]}' }, ['Internal Error ']],
  ['an answer that is no JSON', { responseText: '<html>' }, []],
  ['nothing', undefined, []],
])('reads %s', (_, response, codes) => {
  expect(new RegistrationError(response).formLevelCodes).toEqual(codes)
})
