// Kept for its names: nothing in the product uses this file.

import type { NativeContainer } from './NativeContainer.ts'

/** What the back-end learns of a device. */
export interface DeviceRecord {
  /**
   * `web` in a plain browser; in a container the platform's own name, the same text as `os`.
   */
  containerType: string
  machineType: string
  os: string
  model: string
  browserName: string
  browserVersion: string
  osVersion: string
}

const UNKNOWN_VERSION = '-?'

/**
 * The first sign found wins, so order matters: `X11; Linux x86_64` holds both of the last two and
 * gives `unix`.
 */
const SYSTEMS = [
  ['Win', 'Windows'],
  ['Mac', 'OS X'],
  ['X11', 'unix'],
  ['Linux', 'Linux'],
] as const

type Browser = Pick<Navigator, 'userAgent' | 'appVersion' | 'appName'>

export function readContainerDevice(device: NativeContainer['device'], userAgent: string): DeviceRecord {
  const { platform, model, version } = device
  const isIos = platform === 'iOS'
  const isTablet = isIos ? userAgent.includes('iPad') : !userAgent.includes('mobile')
  return {
    containerType: platform,
    machineType: isTablet ? 'tablet' : 'mobile-phone',
    os: platform,
    model,
    browserName: isIos ? 'safari' : 'Chrome',
    browserVersion: UNKNOWN_VERSION,
    osVersion: version,
  }
}

export function readBrowserDevice({ userAgent, appVersion, appName }: Browser): DeviceRecord {
  // The leftmost name in the user agent wins: `Chrome/126.0 Safari/537.36` gives Chrome and 126.0.
  // Without a match all parts are undefined, which leads to `appName` and the unknown version
  // below.
  const [, name, version] = /(opera|chrome|safari|firefox|msie)\/?\s*([\d.]+)/i.exec(userAgent) ?? []
  // Goes before the number after the name, as Safari puts its release here.
  const ownVersion = /version\/([\d.]+)/i.exec(userAgent)?.[1]
  return {
    containerType: 'web',
    machineType: 'desktop',
    os: SYSTEMS.find(([sign]) => appVersion.includes(sign))?.[1] ?? 'unknown os',
    model: 'n/a',
    browserName: name ?? appName,
    browserVersion: name ? (ownVersion ?? version!) : UNKNOWN_VERSION,
    osVersion: 'n/a',
  }
}
