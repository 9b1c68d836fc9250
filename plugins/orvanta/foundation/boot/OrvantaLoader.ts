import { DesktopBridge } from '../hosts/DesktopBridge.ts'
import { TenantStore } from '../users/TenantStore.ts'
import { UserStore } from '../users/UserStore.ts'
import { isLocalMode } from './isLocalMode.ts'

interface Service {
  start(): unknown
}

/** Starts what works beside the pages for as long as this page is open. */
export async function OrvantaLoader(): Promise<void> {
  const services = await Promise.all(chooseServices())
  for (const service of services) service.start()
}

function chooseServices(): Promise<Service>[] {
  const isEmbedded = DesktopBridge.isEmbeddedInsideDesktop()
  const isSignedIn = UserStore.isAuthenticated()
  const hasChat = !isEmbedded && TenantStore.getIntercomAppId() !== ''
  return [
    hasChat && import('../support/SupportChat.ts').then((module) => module.SupportChat),
    !isEmbedded && isSignedIn && import('../board/BoardService.ts').then((module) => module.BoardService),
    !isLocalMode() && import('../services/ClickTracking.ts').then((module) => module.ClickTracking),
    isSignedIn && import('./GhostMouseMoveFilter.ts').then((module) => module.GhostMouseMoveFilter),
    isSignedIn && import('./BackspaceGuard.ts').then((module) => module.BackspaceGuard),
  ].filter((service) => service !== false)
}
