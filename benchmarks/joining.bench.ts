import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import { findBrowser } from '../scripts/find-browser.mjs'
import { buildFolder } from '../scripts/folders.mjs'
import { PASSWORD } from './support/startServer.ts'

/** How much a student's phone loads until the class's code can be typed, on a weak network, on which that decides the wait. */

const MOST_KB = 170
/** Bytes in a second. A busy machine notices the field late, and little more comes meanwhile. */
const SPEED = 40_000

const school = await start({ webFolder: join(buildFolder, 'plugins/orvanta'), passwordCost: 4 })
const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  await seedDemoSchool({ ...school, password: PASSWORD, passwordCost: 4 })
  for (const locale of ['en-US', 'ar']) {
    const context = await browser.newContext({ locale, viewport: { width: 390, height: 844 } })
    const page = await context.newPage()
    const line = await context.newCDPSession(page)
    await line.send('Network.enable')
    await line.send('Network.emulateNetworkConditions', {
      offline: false,
      latency: 100,
      downloadThroughput: SPEED,
      uploadThroughput: SPEED,
    })
    let bytes = 0
    let requests = 0
    line.on('Network.dataReceived', ({ encodedDataLength }) => {
      bytes += encodedDataLength
    })
    line.on('Network.requestWillBeSent', () => {
      requests++
    })
    await page.goto(`${school.url}/student`, { waitUntil: 'commit' })
    await page.locator('input.ov-learner-join__code').waitFor()
    await page.waitForFunction(() => performance.getEntriesByName('first-contentful-paint').length > 0)
    const size = bytes / 1000
    console.log(
      `Until the code can be typed (${locale}): ${size.toFixed(0)} kB in ${requests} requests, at most ${MOST_KB} kB`,
    )
    if (size > MOST_KB) process.exitCode = 1
    await context.close()
  }
} finally {
  await browser.close()
  await school.close()
}
