/*
 * Sends the three password entries to the back-end and turns whatever comes of it into one result
 * with a success text and a failure text. A refusal goes through explain, which picks the wording;
 * a failure without a readable answer gets a general message.
 */
import { lang } from '#foundation/locale/lang.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import { FailedRequest } from '#foundation/rest/request.ts'

/** Exactly one of the two says something. */
export interface PasswordChange {
  successMsg: string
  failMsg: string
}

/**
 * Compared with the answer letter by letter, like the text below it, so neither may be translated
 * or reworded here.
 */
const USED_BEFORE = 'Your New Password cannot match any of your 5 previously used passwords.'
const WRONG_PASSWORD = 'wrong password'

export const ChangePasswordService = {
  /** Changes the password of the signed-in user. Never fails: the result says what to tell. */
  async setNewPassword(
    currentPassword: string,
    newPassword: string,
    repeatNewPassword: string,
  ): Promise<PasswordChange> {
    const { newPasswordLabel, confirmNewPasswordLabel } = lang.tws.changePassword
    try {
      await RestClient.handle({
        url: '/changeprofile/password',
        data: JSON.stringify({ currentPassword, newPassword, repeatNewPassword }),
        msgParams: { 'core.errors.fieldDoNotMatchError': [newPasswordLabel, confirmNewPasswordLabel] },
      })
      return { successMsg: lang.user.editAccount.toasters.passwordChange.passwordSuccess, failMsg: '' }
    } catch (error) {
      // Only a FailedRequest carries an answer. Any other error, such as a lost connection, leaves
      // this undefined and leads to the general message.
      const answer = error instanceof FailedRequest ? error.responseJSON : undefined
      return { successMsg: '', failMsg: answer ? explain(answer) : lang.tws.changePassword.passwordChangeFailMessage }
    }
  },
}

function explain({ errorMsgKeys, fieldLevelErrorMsgKeys = {} }: RestEnvelope): string {
  const { passwordUsedBefore, wrongPassword } = lang.user.editAccount.toasters.passwordChange
  const first = errorMsgKeys?.[0]
  // The first message about the whole form is enough; those of single fields are read only when
  // there is none.
  if (first) return first === USED_BEFORE ? passwordUsedBefore : first
  // The fields may come as one object or as a list of them, and wrapping and flattening makes both
  // a list.
  return [fieldLevelErrorMsgKeys]
    .flat()
    .flatMap((fields) => Object.values(fields))
    .map((text) => `${text === WRONG_PASSWORD ? wrongPassword : text}<br>`)
    .join('')
}
