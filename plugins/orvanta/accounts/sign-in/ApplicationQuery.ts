/** What the presentation add-in puts on the pages that it shows. */
interface QueryObject {
  /** JSON. */
  getLoginSettings(): string
  reload(): void
  insertObject(item: string): void
  /** Keeps how the page has signed in, so that the add-in can do so by itself. Older add-ins don't offer it. */
  setLoginSettings?(settings: string): void
}

/** How the add-in is signed in. */
export interface LoginSettings {
  isLoggedIn?: boolean
  userLoginId?: string
  deviceId?: string
  deviceName?: string
  deviceAccessToken?: string
}

const host = () => (window as { orVantaAppQuery?: QueryObject }).orVantaAppQuery

/** The presentation add-in around the page. Everything else is asked only after `isPptPlugin` has said yes. */
export const ApplicationQuery = {
  isPptPlugin: (): boolean => Boolean(host()),
  getLoginSettings: (): string => host()!.getLoginSettings(),
  reload: (): void => host()!.reload(),
  insertObject: (item: string): void => host()!.insertObject(item),
}

export function readLoginSettings(): LoginSettings {
  return JSON.parse(ApplicationQuery.getLoginSettings() || '{}') ?? {}
}

/** Hands the sign-in to the application around the page, if there is one that keeps it. */
export function setAppQueryLoginSettings(login: object | undefined, keepSignedIn: boolean): void {
  host()?.setLoginSettings?.(JSON.stringify({ ...login, isLoggedIn: login !== undefined, keepSignedIn }))
}
