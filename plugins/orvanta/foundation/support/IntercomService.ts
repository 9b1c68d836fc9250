/*
 * Drives the outside messenger through the function at `window.Intercom` and mirrors its state in
 * `IntercomStore`. `install` has to put that function there first; without it, booting does
 * nothing. After that the route decides whether the messenger is booted or shut down, and booting
 * registers other callbacks for signed-in users than for visitors. Visitors meet an age prompt
 * when the panel shows, and `removePrompt` keeps the means to unmount it until the panel hides.
 */
import { ClickTracking } from '../services/ClickTracking.ts'
import { TenantStore } from '../users/TenantStore.ts'
import { UserStore } from '../users/UserStore.ts'
import { IntercomStore } from './IntercomStore.ts'
import { loadMessenger, type Messenger } from './messenger.ts'

/** While a lesson is presented nobody may be disturbed. */
const PRESENTER_ROUTES = ['/presenter']
/** The only pages where visitors who aren't signed in can chat. */
const PUBLIC_ROUTES = ['/register', '/login', '/marketplace']

const PROMPT_CLASS = 'age-verification'
const FRAME_CLASS = 'intercom-messenger-frame'

/** Runs the outside support messenger for teachers and for adult visitors, and never for students. */
export const IntercomService = {
  install(): void {
    // A messenger that is already there is only reattached and updated: loading again would put an
    // empty queue in its place.
    if (window.Intercom) {
      this.regenerate()
      this.refresh()
    } else {
      loadMessenger(TenantStore.getIntercomAppId())
    }
  },

  toggleTracking(isOn?: boolean): void {
    if (!UserStore.isStudent()) ClickTracking.toggle(isOn)
  },

  boot(): void {
    // Shuts down instead of merely not booting, so that a messenger still running from before ends
    // too.
    if (UserStore.isStudent()) this.shutdown()
    else if (window.Intercom) this.bootMessenger(window.Intercom)
  },

  bootMessenger(messenger: Messenger): void {
    messenger('boot', createSettings())
    if (UserStore.isAuthenticated()) {
      messenger('onUnreadCountChange', (count: number) => {
        messenger.unreadCount = count
        IntercomStore.updateUnreadCount(count)
      })
      // The messenger has a button of its own for that.
      messenger('onHide', () => IntercomStore.toggleVisibility(false))
    } else {
      messenger('onShow', () => this.requireVerification())
      messenger('onHide', () => this.removeVerification())
    }
    IntercomStore.setActive(true)
  },

  shutdown(): void {
    if (!window.Intercom) return
    window.Intercom('shutdown')
    window.Intercom.booted = false
    IntercomStore.setActive(false)
  },

  refresh(): void {
    window.Intercom?.('update')
  },

  regenerate(): void {
    window.Intercom?.('reattach_activator')
  },

  startOrStop(path: string): void {
    // A route counts wherever it occurs in the path: '/marketplace/7' matches '/marketplace'.
    const isOn = (routes: string[]) => routes.some((route) => path.includes(route))
    const isWelcome = UserStore.isAuthenticated() ? !isOn(PRESENTER_ROUTES) : isOn(PUBLIC_ROUTES)
    if (isWelcome) this.boot()
    else this.shutdown()
  },

  togglePanel(isVisible?: boolean): void {
    IntercomStore.toggleVisibility(isVisible)
    // Without an argument the store flips its own flag, so the command follows the store's new
    // value and not the parameter.
    window.Intercom?.(IntercomStore.isVisible ? 'show' : 'hide')
  },

  /** Lays the question for the visitor's age over the open messenger. */
  async requireVerification(): Promise<void> {
    if (document.querySelector(`.${PROMPT_CLASS}`)) return
    const container = document.createElement('div')
    // The class is set and the container inserted before the import is awaited: a second show
    // meanwhile finds it and stops, and a hide can already take it away.
    container.className = PROMPT_CLASS
    document.querySelector(`.${FRAME_CLASS}`)?.prepend(container)
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    const { renderAgeVerification } = await import('./IntercomAgeVerification.tsx')
    // The messenger may have been closed again meanwhile.
    if (container.isConnected) removePrompt = renderAgeVerification(container)
  },

  removeVerification(): void {
    // Unmounts before the container leaves the page. Clearing the function afterwards keeps the
    // next hide from unmounting the same root again.
    removePrompt?.()
    removePrompt = undefined
    document.querySelector(`.${PROMPT_CLASS}`)?.remove()
  },
}

let removePrompt: (() => void) | undefined

function createSettings(): object {
  const app_id = TenantStore.getIntercomAppId()
  // Visitors stay nameless and keep the messenger's own launcher.
  if (!UserStore.isAuthenticated()) return { app_id }
  return {
    user_id: UserStore.personId(),
    user_hash: UserStore.userHash(),
    name: UserStore.userFullname(),
    app_id,
    hide_default_launcher: true,
  }
}
