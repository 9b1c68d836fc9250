import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import { findBrowser } from '../scripts/find-browser.mjs'
import { buildFolder } from '../scripts/folders.mjs'
import { PASSWORD } from './support/startServer.ts'

/**
 * How much a browser that has stored nothing loads until the class's code can be typed, and until the home page has its
 * heading, on a weak network, on which that decides the wait.
 */

const PHONE = { viewport: { width: 390, height: 844 } }
interface Case {
  name: string
  path: string
  /** What stands there then. */
  shows: string
  /** In kB. */
  most: number
  userId?: string
  locale?: string
  viewport?: { width: number; height: number }
}

const CASES: Case[] = [
  { name: 'The code can be typed', path: '/student', ...PHONE, shows: 'form input', most: 170 },
  { name: 'In Arabic', path: '/student', ...PHONE, locale: 'ar', shows: 'form input', most: 170 },
  { name: 'The home page has its heading', path: '/orvanta/', userId: 'teacher', shows: 'main h1', most: 200 },
  { name: 'On a phone', path: '/orvanta/', userId: 'teacher', ...PHONE, shows: 'main h1', most: 200 },
  { name: 'For a visitor', path: '/orvanta/', shows: 'main h1', most: 200 },
  { name: 'For a visitor on a phone', path: '/orvanta/', ...PHONE, shows: 'main h1', most: 200 },
  { name: 'In German', path: '/orvanta/', userId: 'teacher', locale: 'de-DE', shows: 'main h1', most: 200 },
]
/** Bytes in a second. A busy machine notices late what is shown, and little more comes meanwhile. */
const SPEED = 40_000

const school = await start({ webFolder: join(buildFolder, 'plugins/orvanta'), passwordCost: 4 })
const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  await seedDemoSchool({ ...school, password: PASSWORD, passwordCost: 4 })
  for (const { name, path, shows, most, userId, locale = 'en-US', viewport } of CASES) {
    const context = await browser.newContext({ locale, viewport })
    const page = await context.newPage()
    if (userId) await page.request.post(`${school.url}/fundara/login/submit`, { data: { userId, password: PASSWORD } })
    const line = await context.newCDPSession(page)
    await line.send('Network.enable')
    const speed = { downloadThroughput: SPEED, uploadThroughput: SPEED }
    await line.send('Network.emulateNetworkConditions', { offline: false, latency: 100, ...speed })
    let bytes = 0
    line.on('Network.dataReceived', ({ encodedDataLength }) => {
      bytes += encodedDataLength
    })
    await page.goto(school.url + path, { waitUntil: 'commit' })
    await page.locator(shows).waitFor()
    await page.waitForFunction(() => performance.getEntriesByName('first-contentful-paint').length > 0)
    console.log(`${name} after ${(bytes / 1000).toFixed(0)} kB, at most ${most} kB`)
    if (bytes > most * 1000) process.exitCode = 1
    await context.close()
  }
} finally {
  await browser.close()
  await school.close()
}
