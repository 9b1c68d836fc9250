import { cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type Browser, chromium, type Page, type Request } from 'playwright-core'
import { build } from 'vite'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import { findBrowser } from '../scripts/find-browser.mjs'
import { buildFolder, root } from '../scripts/folders.mjs'
import { inTurns, report } from './compare.ts'
import { PASSWORD } from './startServer.ts'

/**
 * How long a signed-in teacher whose browser has stored nothing waits for the home page, beside a bare page that loads
 * the same libraries and makes the same requests.
 */

const ROUNDS = 9

// The bundler takes React with its checks otherwise.
process.env.NODE_ENV = 'production'
const folder = mkdtempSync(join(tmpdir(), 'web-start-'))
cpSync(join(buildFolder, 'plugins/orvanta'), folder, { recursive: true })
await build({
  configFile: false,
  root: join(root, 'benchmarks/bare-page'),
  base: './',
  logLevel: 'warn',
  build: { outDir: join(folder, 'bare'), emptyOutDir: true, target: 'es2022' },
})
const school = await start({ webFolder: folder })
await seedDemoSchool({ db: school.db, password: PASSWORD })
const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  const requests: Request[] = []
  await measure(browser, '', (page) => page.on('request', (request) => requests.push(request)))
  const groups = groupByTime(requests.filter((request) => request.url().includes('/fundara/')))

  const sides = {
    ours: () => measure(browser, ''),
    bare: () =>
      measure(browser, 'bare/index.html', (page) =>
        page.addInitScript((known) => Object.assign(window, { groups: known }), groups),
      ),
  }
  // The first round warms the server.
  await inTurns(1, sides)
  const times = await inTurns(ROUNDS, sides)
  // The quickest rounds: whatever else the machine does only adds to the others.
  report('The home page', { ours: Math.min(...times.ours), bare: Math.min(...times.bare) }, 1.5)
} finally {
  await browser.close()
  await school.close()
  rmSync(folder, { recursive: true })
}

/** A request that began after another's answer may have needed it. */
function groupByTime(requests: Request[]) {
  const groups: { url: string; method: string; body?: string }[][] = []
  let answered = 0
  for (const request of requests) {
    const { startTime, responseEnd } = request.timing()
    const end = startTime + Math.max(responseEnd, 0)
    if (startTime >= answered) {
      groups.push([])
      answered = end
    }
    answered = Math.min(answered, end)
    groups.at(-1)?.push({ url: request.url(), method: request.method(), body: request.postData() ?? undefined })
  }
  return groups
}

/** Milliseconds from the start of the navigation to the frame in which the page's heading is painted. */
async function measure(browser: Browser, path: string, prepare?: (page: Page) => unknown): Promise<number> {
  const context = await browser.newContext({ viewport: { width: 1280, height: 800 }, locale: 'en-US' })
  const page = await context.newPage()
  await page.request.post(`${school.url}/fundara/login/submit`, { data: { userId: 'teacher', password: PASSWORD } })
  await prepare?.(page)
  await page.addInitScript(() => {
    const look = () => {
      if (document.querySelector('main h1')) Object.assign(window, { shownAt: performance.now() })
      else requestAnimationFrame(look)
    }
    look()
  })
  await page.goto(`${school.url}/orvanta/${path}`)
  const time = await page.waitForFunction(() => (window as unknown as { shownAt?: number }).shownAt)
  const shownAt = (await time.jsonValue()) ?? Number.NaN
  await context.close()
  return shownAt
}
