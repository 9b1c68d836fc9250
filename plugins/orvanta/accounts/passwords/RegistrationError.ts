/*
 * Reads a failed sign-up request once, in the constructor, and files its codes under the whole
 * form or under single fields. The two getters turn those codes into texts later, looking in
 * SIGNUP_ERRORS first; only the form's codes fall back on SecurityErrorTexts.
 */
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import { SecurityErrorTexts } from './SecurityErrorTexts.ts'
import { SIGNUP_ERRORS } from './SIGNUP_ERRORS.ts'

/** What is read of a failed request. */
export interface FailedResponse {
  status?: number
  responseJSON?: RestEnvelope
  responseText?: string
}

/** Why a registration was refused: what is wrong with the whole form, and with single fields. */
export class RegistrationError extends Error {
  override readonly name = 'RegistrationError'
  readonly formLevelCodes: string[] = []
  readonly fieldLevelCodes: Record<string, string> = {}

  constructor(response: FailedResponse = {}) {
    super('Failed to register user.')
    // A 404 says nothing about the entries, so the body isn't read and the field codes stay empty.
    if (response.status === 404) {
      this.formLevelCodes = ['service.not.found']
      return
    }
    const { errorMsgKeys, fieldLevelErrorMsgKeys = {} } = response.responseJSON ?? parse(response.responseText)
    // The refusal names the field as well.
    this.formLevelCodes = (errorMsgKeys ?? []).filter((key) => key !== 'security.login.alreadyExistsError')
    // Accepts one object or a list and merges them, the later entry winning: username with code A
    // and then username with code B leaves B.
    this.fieldLevelCodes = Object.assign({}, ...[fieldLevelErrorMsgKeys].flat())
  }

  getFieldMessage(field: string): string | undefined {
    return findSignUpError(this.fieldLevelCodes[field])?.message
  }

  getFormErrors(): string[] {
    // A text that equals its code counts as no text and is left out, so a bare code isn't shown to
    // the user.
    return this.formLevelCodes
      .map((code) => [code, findSignUpError(code)?.message ?? SecurityErrorTexts.getErrorTexts(code)] as const)
      .filter(([code, text]) => text !== code)
      .map(([, text]) => text)
  }
}

function findSignUpError(code = '') {
  // Looks at own entries only; a code such as "constructor" would otherwise find something
  // inherited.
  return Object.hasOwn(SIGNUP_ERRORS, code) ? SIGNUP_ERRORS[code] : undefined
}

function parse(text?: string): RestEnvelope {
  try {
    // A missing or empty body reads as an empty object, and so does the JSON value null, which the
    // constructor couldn't take apart.
    return JSON.parse(text || '{}') ?? {}
  } catch {
    return {}
  }
}
