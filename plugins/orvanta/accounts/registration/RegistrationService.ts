import { RestClient } from '#foundation/rest/RestClient.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import { RegistrationError } from '../passwords/RegistrationError.ts'

/** The requests of signing up. Each fails with a `RegistrationError`. */
export const RegistrationService = {
  activateAccount: (userId: string, activationkey: string) => call('/register/activate', { userId, activationkey }),
  register: (record: object) => call('/register/submit', record),
  registerStudent: (record: object) => call('/student/register', record),
  /** True when the name is taken. */
  validateUserName: (userName: string) => call<boolean>('/user/username/exist', { userName }),
  validateCaptcha: (userInput: string) => call<boolean>('/captcha', { userInput }),
  registerOAuthUser: (record: object) => call('/register/oauth/submit', record),
}

function call<Data>(url: string, body: object): Promise<Data> {
  return RestClient.vow<Data>({ url, data: JSON.stringify(body) }).catch(unpackError)
}

/** A 404 comes as a text. Whatever else isn't the server's own answer is told like it. */
function unpackError(failure: unknown): never {
  throw new RegistrationError(failure instanceof FailedRequest && failure.responseJSON ? failure : { status: 404 })
}
