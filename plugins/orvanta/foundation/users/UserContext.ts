import { readSessionId } from '../collab/CollabEnvelope.ts'
import type { User } from '../records/UserSchema.ts'
import { RestClient } from '../rest/RestClient.ts'
import { UserSessionService } from './UserSessionService.ts'
import { nameOrLogin, nameWithMiddle } from './userNames.ts'

/** The signed-in user together with what the profile adds. */
export type ProfiledUser = Partial<User> & { fullName?: string; publishEnabled?: boolean }

/** The older screens' holder of the signed-in user. */
export class CurrentUser {
  /** Settles when the last `init` is done: until then screens may have to do without the profile. */
  loaded: Promise<unknown> = Promise.resolve()
  private held: ProfiledUser | undefined

  /** Takes over the given user, or asks who is signed in when none is known, and adds the profile. */
  init(given?: ProfiledUser): Promise<ProfiledUser> {
    const loading = this.load(given)
    this.loaded = loading.catch(() => undefined)
    return loading
  }

  /** Reads the profile anew and adds it to the held record. */
  async getProfile(): Promise<ProfiledUser> {
    const { held } = this
    if (!held?.globalId) throw new Error('There is no user whose profile could be read')
    return Object.assign(held, await RestClient.get({ url: `/profile/${held.globalId}` }))
  }

  async refresh(): Promise<ProfiledUser | undefined> {
    return this.held
  }

  /** The held record itself, or a copy that may be changed. */
  user(copy = false): ProfiledUser | undefined {
    return copy && this.held ? JSON.parse(JSON.stringify(this.held)) : this.held
  }

  isAuthenticated(): boolean {
    return hasMembers(this.held)
  }

  isStudent(): boolean {
    return this.held?.userType === 'STUDENT'
  }

  isStaff(): boolean {
    return this.held?.userType === 'STAFF'
  }

  isPublisher(): boolean {
    return Boolean(this.held?.userIsPublisher)
  }

  hasPublishToMarketplacePermissions(): boolean {
    return Boolean(this.held?.publishEnabled)
  }

  userLoginId() {
    return this.held?.userLoginId
  }

  personId() {
    return this.held?.id
  }

  userId() {
    return this.held?.userId
  }

  userName() {
    return this.held?.userName
  }

  userHash() {
    return this.held?.userHash
  }

  collaborationToken() {
    return this.held?.collaborationToken
  }

  collaborationSessionId(): string | undefined {
    return readSessionId(this.held?.collaborationToken)
  }

  formatName(): string {
    return nameWithMiddle(this.held)
  }

  formatFullname(): string {
    return nameOrLogin(this.held)
  }

  async logout(): Promise<void> {
    await UserSessionService.logout()
    this.held = undefined
  }

  private async load(given?: ProfiledUser): Promise<ProfiledUser> {
    let user = given
    if (hasMembers(user)) {
      UserSessionService._createUserContext(user)
      // Without the collaboration server a user can still work alone.
      await UserSessionService.collabLogin(user).catch(() => undefined)
    } else {
      if (this.held) return this.held
      user = await UserSessionService.getLoggedInUser()
    }
    const held = Object.assign(user, { fullName: nameOrLogin(user) })
    this.held = held
    return this.getProfile().catch(() => held)
  }
}

export const UserContext = new CurrentUser()

function hasMembers(record: ProfiledUser | undefined): record is ProfiledUser {
  return record !== undefined && record !== null && Object.keys(record).length > 0
}
