import { orVantaAppQuery } from './orVantaAppQuery.ts'

/** How the application around the page is signed in. */
export interface LoginSettings {
  isLoggedIn?: boolean
  userLoginId?: string
  deviceId?: string
  deviceName?: string
  deviceAccessToken?: string
}

export function readLoginSettings(): LoginSettings {
  return JSON.parse(orVantaAppQuery.getLoginSettings?.() || '{}') ?? {}
}

/** Hands the sign-in to the application around the page, if there is one that keeps it. */
export function setAppQueryLoginSettings(login: object | undefined, keepSignedIn: boolean): void {
  orVantaAppQuery.setLoginSettings?.(JSON.stringify({ ...login, isLoggedIn: login !== undefined, keepSignedIn }))
}
