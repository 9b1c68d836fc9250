const BROWSERS = { IE: 'ie', EDGE: 'edge', SAFARI: 'safari', CHROME: 'chrome' } as const

export const OPTIMAL_DESKTOP_BROWSERS: ReadonlySet<string> = new Set([BROWSERS.SAFARI, BROWSERS.CHROME])

/** In this order, since most browsers also name those that they want to be taken for. */
const BROWSER_SIGNS: [name: string, version: RegExp][] = [
  [BROWSERS.IE, /(?:MSIE |Trident\/.*rv:)([\d.]+)/],
  [BROWSERS.EDGE, /Edg(?:e|A|iOS)?\/([\d.]+)/],
  ['opera', /(?:OPR|Opera)\/([\d.]+)/],
  ['firefox', /(?:Firefox|FxiOS)\/([\d.]+)/],
  [BROWSERS.CHROME, /(?:Chrome|Chromium|CriOS)\/([\d.]+)/],
  [BROWSERS.SAFARI, /Version\/([\d.]+).*Safari\//],
]

const SYSTEM_SIGNS: [name: string, sign: RegExp][] = [
  ['WindowsPhoneOS', /Windows Phone/],
  ['WindowsMobileOS', /Windows CE|Windows Mobile/],
  ['iOS', /iPhone|iPad|iPod/],
  ['AndroidOS', /Android/],
]

/** An iPad asks for the pages of computers, under the name of a Mac. No Mac has a screen for fingers. */
export function isPadAsMac({ userAgent, maxTouchPoints }: Pick<Navigator, 'userAgent' | 'maxTouchPoints'>): boolean {
  return maxTouchPoints > 1 && userAgent.includes('Macintosh')
}

/** What a browser tells about itself and its device. */
export function readUserAgent(agent: string, maxTouchPoints = 0) {
  const isPad = isPadAsMac({ userAgent: agent, maxTouchPoints })
  const system = isPad ? 'iOS' : SYSTEM_SIGNS.find(([, sign]) => sign.test(agent))?.[0]
  const isWindowPhone = system === 'WindowsPhoneOS' || system === 'WindowsMobileOS'
  const isTablet = isPad || /iPad/.test(agent) || (system === 'AndroidOS' && !/Mobile/.test(agent))
  const isMobile = system !== undefined
  const isDesktop = !isMobile
  const [browserName = '', version] = BROWSER_SIGNS.find(([, sign]) => sign.test(agent)) ?? []
  const browserVersion = version?.exec(agent)?.[1] ?? ''
  const isOptimalBrowser = OPTIMAL_DESKTOP_BROWSERS.has(browserName)
  return {
    BROWSERS,
    isMobile,
    isPhone: isMobile && !isTablet,
    isTablet,
    isAndroid: system === 'AndroidOS',
    isIOS: system === 'iOS',
    isWindowPhone,
    browserName,
    browserVersion,
    isDesktop,
    isOptimalBrowser,
    isOptimalForDesktop: (isDesktop || isPad) && isOptimalBrowser,
  }
}

export const BrowserInfo = readUserAgent(globalThis.navigator?.userAgent ?? '', globalThis.navigator?.maxTouchPoints)
