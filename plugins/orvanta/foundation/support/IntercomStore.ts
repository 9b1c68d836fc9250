import { makeAutoObservable } from 'mobx'

/** What the application's own launcher shows of the support messenger. */
class MessengerState {
  /** Messages that the signed-in user has not read. */
  unreadCount = 0
  /** The messenger runs for this user. */
  isActive = false
  /** Its panel is open. */
  isVisible = false

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true })
  }

  updateUnreadCount(count: number): void {
    this.unreadCount = count
  }

  setActive(isActive: boolean): void {
    this.isActive = isActive
  }

  toggleVisibility(isVisible = !this.isVisible): void {
    this.isVisible = isVisible
  }
}

export const IntercomStore = new MessengerState()
