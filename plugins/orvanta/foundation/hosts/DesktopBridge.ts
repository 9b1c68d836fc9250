import type { ShellDesktop } from './ShellDesktop.ts'

export interface DesktopQuestions {
  /** The page runs in a window of the desktop shell. */
  isEmbeddedInsideDesktop(): boolean
  /** The window also offers the shell's services: ask this before using one. */
  isDesktopApp(): boolean
  /** The address of the tenant's server that the shell put into the page address, or the empty text. */
  getDesktopTenant(): string
  isWheelAuthenticated(): boolean
  isUploadAvailable(): boolean
}

export type Bridge = DesktopQuestions & Partial<ShellDesktop>

const TENANT_FLAG = 'ovDesktopTenantUrl='

/** The one way to the desktop shell: its own object where there is one, a small stand-in elsewhere. */
export const DesktopBridge: Bridge = createDesktopBridge(globalThis)

/** The operations are added to the shell's own object, so that its members and ours are reached in one place. */
export function createDesktopBridge(page: { desktop?: unknown; location?: { href: string } }): Bridge {
  const shell: Partial<ShellDesktop> = isObject(page.desktop) ? page.desktop : standIn()
  const isEmbeddedInsideDesktop = () => 'desktop' in page
  const isDesktopApp = () => isEmbeddedInsideDesktop() && typeof shell.loginService?.isAuthenticated === 'function'

  const isWheelAuthenticated = () => !isDesktopApp() || shell.loginService?.isAuthenticated() === true

  return Object.assign(shell, {
    isEmbeddedInsideDesktop,
    isDesktopApp,
    getDesktopTenant: () => (isEmbeddedInsideDesktop() ? tenantInAddress(page.location?.href ?? '') : ''),
    isWheelAuthenticated,
    isUploadAvailable: () => isDesktopApp() && isWheelAuthenticated() && shell.tenantService?.isCloudEnabled() === true,
  })
}

function standIn(): Partial<ShellDesktop> {
  return {
    exitBuilder: (value) => Promise.resolve(value),
    exitWhiteboard: () => Promise.resolve(undefined),
    exportWhiteboardAsLesson: () => Promise.resolve(undefined),
    isAuthenticated: () => false,
  }
}

/** Sign-in and every request follow this address, so only a closed web address counts. */
function tenantInAddress(address: string): string {
  const start = address.indexOf(TENANT_FLAG)
  const end = address.indexOf('~', start)
  if (start < 0 || end < 0) return ''
  const tenant = address.slice(start + TENANT_FLAG.length, end)
  return /^https?:\/\//i.test(tenant) ? tenant : ''
}

function isObject(value: unknown): value is Partial<ShellDesktop> {
  return typeof value === 'object' && value !== null
}
