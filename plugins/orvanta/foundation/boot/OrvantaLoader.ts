/*
 * Picks services by host and sign-in, fetches their code side by side and starts them in list
 * order. Both stores are read just once, so they must be filled before this runs.
 */
import { DesktopBridge } from '../hosts/DesktopBridge.ts'
import { TenantStore } from '../users/TenantStore.ts'
import { UserStore } from '../users/UserStore.ts'

interface Service {
  start(): unknown
}

/** Starts what works beside the pages for as long as this page is open. */
export async function OrvantaLoader(): Promise<void> {
  const isEmbedded = DesktopBridge.isEmbeddedInsideDesktop()
  const hasChat = !isEmbedded && TenantStore.getIntercomAppId() !== ''
  const [chat, user] = await Promise.all([
    hasChat ? import('../support/SupportChat.ts') : undefined,
    UserStore.isAuthenticated() ? import('./userServices.ts') : undefined,
  ])
  // A service that doesn't apply is false or undefined here and gets skipped below.
  const services: (Service | false | undefined)[] = [
    chat?.SupportChat,
    !isEmbedded && user?.BoardService,
    !isEmbedded && user?.ClickTracking,
    user?.GhostMouseMoveFilter,
    user?.BackspaceGuard,
  ]
  for (const service of services) if (service) service.start()
}
