import { type User, UserSchema } from '../records/UserSchema.ts'
import { FetchClient } from '../rest/FetchClient.ts'
import type { SignInRecord } from './UserSessionService.ts'

/** Asks who is signed in, and signs that user in to the collaboration server. */
export const UserController = {
  /** Rejects with the back-end's key when nobody is signed in; the page stays where it is. */
  async getLoggedInUser(): Promise<{ data: User }> {
    const { data } = await FetchClient.post('login/user', {}, { care: 'signing-in' })
    return { data: UserSchema(data) }
  },

  async collabLogin(collaborationUrl: string, collaborationToken?: string): Promise<unknown> {
    if (!collaborationUrl) throw 'No collaboration server'
    const path = `${collaborationUrl}/loginHandler`
    try {
      // A user can go on working alone, and the connection tries again and again.
      return await FetchClient.post(path, { collabToken: collaborationToken }, { care: 'background' })
    } catch (error) {
      // The collaboration server may accept the token without a JSON answer.
      if (error === 'INVALID_JSON' || error instanceof SyntaxError) return {}
      throw error
    }
  },
}

/** Has the back-end issue a token with which the device can sign this user in later. */
export function generateUserDeviceToken(deviceId: string, deviceName: string) {
  const options = { appendDefaultProtocol: true }
  return FetchClient.post<SignInRecord>('/login/userDeviceToken', { deviceId, deviceName }, options)
}
