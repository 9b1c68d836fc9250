import { SOURCE_TYPES } from '../constants/DRIVE_CONSTANTS.ts'
import { LocaleStore } from '../locale/LocaleStore.ts'
import type { User } from '../records/UserSchema.ts'
import { FetchClient } from '../rest/FetchClient.ts'
import { PageUser } from '../rest/PageUser.ts'
import { RestClient } from '../rest/RestClient.ts'
import { connectCloudDrive, connectProvider } from './connectCloudDrive.ts'
import { TenantStore } from './TenantStore.ts'
import { UserController } from './UserController.ts'

/** What a device can sign in with later, and whose sign-in it was. */
export interface SignInRecord {
  userLoginId: string
  deviceId?: string
  deviceAccessToken?: string
}

export interface PasswordReset {
  userId: string
  newPassword: string
  repeatNewPassword: string
  /** From the link of the mail. */
  resetKey: string
}

/** Signs users in and out, and knows what the signed-in one may do. Refusals reject with the back-end's key. */
class UserSession {
  private permissions: readonly string[] = []

  initialize(user: Partial<User>): void {
    this._createUserContext(user)
  }

  _createUserContext({ permissions = [] }: Partial<User>): void {
    this.permissions = permissions
  }

  collabLogin({ collaborationToken }: Partial<User>): Promise<unknown> {
    return UserController.collabLogin(TenantStore.collabServerUrl(), collaborationToken)
  }

  async getLoggedInUser(): Promise<User> {
    const { data } = await UserController.getLoggedInUser()
    if (!data.id) throw 'NOT_LOGGED_IN'
    return data
  }

  /** Whether the user has at least one of these rights. */
  hasPermission(...codes: string[]): boolean {
    return codes.some((code) => this.permissions.includes(code))
  }

  /** The fourth argument has no meaning; older callers pass the empty text. */
  login(userId: string, password: string, role: string, _?: string, sourceSystem?: string) {
    return this.submit({ userId, password, role, sourceSystem })
  }

  /** Also has the back-end issue a token, with which the device can sign in without the password. */
  loginDevice(userId: string, password: string, deviceId: string, deviceName: string, sourceSystem?: string) {
    return this.submit({ userId, password, deviceId, deviceName, sourceSystem })
  }

  loginWithToken(userLoginId: string, deviceId: string, deviceAccessToken: string) {
    return this.submit({ userId: userLoginId, deviceId, deviceAccessToken })
  }

  /** Has a mail sent with which a user who has forgotten the password can choose a new one. */
  async sendPasswordFor(email: string): Promise<void> {
    // The mail comes in the language of the page, which may be another than the browser's.
    const headers = LocaleStore.locale ? { 'Accept-Language': LocaleStore.locale } : undefined
    await RestClient.handle({ url: '/password/reset/send', data: JSON.stringify({ email }), headers })
  }

  /** Rejects when the link of the mail is wrong, used or too old. */
  async validateResetKey(userId: string, resetKey: string): Promise<void> {
    await FetchClient.post('password/reset/check', { userId, resetKey }, { care: 'signing-in' })
  }

  /** Tells whose account it was. */
  async resetPassword(reset: PasswordReset): Promise<Pick<User, 'userType'>> {
    const { data } = await FetchClient.post<Pick<User, 'userType'>>('password/reset', reset, { care: 'signing-in' })
    return data!
  }

  async logout(): Promise<void> {
    const { id } = PageUser
    // What is refused from now on needs no new sign-in.
    PageUser.id = undefined
    try {
      await FetchClient.post('login/logout', {}, { care: 'signing-in' })
    } catch (error) {
      PageUser.id = id
      throw error
    }
    this.permissions = []
  }

  readonly googleDriveConnect = () => connectCloudDrive(SOURCE_TYPES.GOOGLE_DRIVE)
  readonly dropBoxConnect = () => connectCloudDrive(SOURCE_TYPES.DROP_BOX)
  readonly skyDriveConnect = () => connectCloudDrive(SOURCE_TYPES.SKY_DRIVE)
  readonly skyDriveBusinessConnect = () => connectCloudDrive(SOURCE_TYPES.SKY_DRIVE_BUSINESS)
  readonly googleClassroomConnect = () => connectProvider('/googleClassroom')

  private submit(credentials: object) {
    return FetchClient.post<SignInRecord>('login/submit', credentials, { care: 'signing-in' })
  }
}

export const UserSessionService = new UserSession()
