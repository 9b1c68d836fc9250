/*
 * Works out the visitor's platform from what the browser says of itself, and makes download
 * addresses unique.
 */
import { isPadAsMac } from '#foundation/components/BrowserInfo.ts'
import { namesOf } from '#foundation/constants/namesOf.ts'

export const PLATFORM = namesOf('MAC', 'IOS', 'ANDROID', 'WINDOWS', 'LINUX')
export const PLATFORM_VERSION = namesOf('MAC', 'WIN32', 'WIN64', 'LINUX32', 'LINUX64')

export type Platform = keyof typeof PLATFORM

/** Android calls itself Linux too, so it is asked for first. */
export function detectPlatform(
  browser: Pick<Navigator, 'platform' | 'userAgent' | 'maxTouchPoints'>,
): Platform | undefined {
  const { platform, userAgent } = browser
  // Must come before the Mac check, because an iPad can give its platform as MacIntel.
  if (isPadAsMac(browser)) return PLATFORM.IOS
  if (['Macintosh', 'MacIntel', 'MacPPC', 'Mac68K'].includes(platform)) return PLATFORM.MAC
  if (['iPhone', 'iPad', 'iPod'].includes(platform)) return PLATFORM.IOS
  if (['Win32', 'Win64', 'Windows', 'WinCE'].includes(platform)) return PLATFORM.WINDOWS
  if (userAgent.includes('Android')) return PLATFORM.ANDROID
  return platform.includes('Linux') ? PLATFORM.LINUX : undefined
}

/** An address that no cache has seen. */
export function withTimeStamp(link: string, now: number): string {
  // The stamp goes before any fragment, where the server can see it: at 5, "/a?v=1#x" becomes
  // "/a?v=1&ts=5#x", and "/a" becomes "/a?ts=5".
  return link.replace(/^[^#]*/, (page) => `${page}${page.includes('?') ? '&' : '?'}ts=${now}`)
}
