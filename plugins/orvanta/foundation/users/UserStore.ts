import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import type { User } from '../records/UserSchema.ts'
import { PageUser } from '../rest/PageUser.ts'
import { untilAnswering } from '../rest/untilAnswering.ts'
import { TenantStore } from './TenantStore.ts'
import { tabLearner } from './tabLearner.ts'
import { UserController } from './UserController.ts'
import { nameOrLogin } from './userNames.ts'

/** Who is signed in. Screens read it and are drawn anew when that changes. */
export class SignedInUser {
  user: User | null = null
  loading = false
  /** The school didn't tell who is signed in. */
  isUnknown = false
  /** The signed-in student takes part in a class as a guest, under a name that its teacher has typed. */
  isGuest = false

  constructor() {
    makeAutoObservable(this, { user: observableRef }, { autoBind: true })
  }

  /** Asks the back-end unless a user is known already. A failure counts as signed out. */
  async initialize(): Promise<User | null> {
    if (this.user) return this.user
    this.loading = true
    let isUnknown = false
    const user = await UserController.getLoggedInUser().then(
      ({ data }) => (data.userType === 'STUDENT' && tabLearner.isGuestsPage() ? null : data),
      (reason: unknown) => {
        // A refusal is an answer too: somebody who has yet to accept the terms isn't signed in.
        isUnknown = typeof reason !== 'string' || reason === 'GATEWAY_TIMEOUT'
        return this.user
      },
    )
    runInAction(() => {
      this.user = user
      this.isUnknown = isUnknown
      this.loading = false
      PageUser.id = this.actor()?.id
    })
    return user
  }

  /** Takes over a new sign-in of the same user. False when nobody or somebody else is signed in. */
  async renew(): Promise<boolean> {
    const ask = async () => (await UserController.getLoggedInUser()).data
    const user = await ask()
      // A network that has lost the answer says nothing of who is signed in.
      .catch((reason) => (typeof reason === 'string' ? undefined : untilAnswering().then(ask)))
      .catch(() => undefined)
    if (!this.user || user?.id !== this.user.id) return false
    // The older screens hold the same record.
    this.user.collaborationToken = user.collaborationToken
    return true
  }

  /**
   * Makes this page one for learners without an account, until the answer is called. In a class, staff are guests, or a
   * guest sits at their device: they stay signed in there, but nothing on the page is done by them.
   */
  letGuestsAct(): () => void {
    PageUser.isForGuests = true
    PageUser.id = this.actor()?.id
    return () => {
      PageUser.isForGuests = false
      PageUser.id = this.user?.id
      if (!tabLearner.isGuestsPage()) this.isGuest = false
    }
  }

  /** For a page that lets guests act. */
  actAsGuest(isGuest: boolean): void {
    this.isGuest = isGuest
    PageUser.id = this.actor()?.id
  }

  /** Who does what is done on this page. Nobody for a guest's, whoever is signed in at the device. */
  actor(): User | null {
    return PageUser.isForGuests && (this.isGuest || !this.isStudent()) ? null : this.user
  }

  initializeCollab(collaborationUrl = TenantStore.collabServerUrl()): Promise<unknown> {
    if (!this.isAuthenticated()) return Promise.reject('User is not authenticated')
    return UserController.collabLogin(collaborationUrl, this.user?.collaborationToken)
  }

  isAuthenticated(): boolean {
    return Boolean(this.user?.id)
  }

  isStudent(): boolean {
    return this.isAuthenticated() && this.user?.userType === 'STUDENT'
  }

  isStaff(): boolean {
    return this.isAuthenticated() && this.user?.userType === 'STAFF'
  }

  personId() {
    return this.isAuthenticated() && this.user?.id
  }

  userId() {
    return this.isAuthenticated() && this.user?.userId
  }

  userHash() {
    return this.isAuthenticated() && this.user?.userHash
  }

  userLoginId() {
    return this.isAuthenticated() && this.user?.userLoginId
  }

  userFullname(): string {
    return this.isAuthenticated() ? nameOrLogin(this.user) : ''
  }

  /** Whether the user has at least one of these rights. */
  hasPermission(...codes: string[]): boolean {
    return codes.some((code) => this.user?.permissions.includes(code))
  }
}

export const UserStore = new SignedInUser()
