import { once } from 'node:events'
import { cpSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type Request } from 'playwright-core'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import { listen } from '../scenarios/support/listen.ts'
import { findBrowser } from '../scripts/find-browser.mjs'
import { buildFolder } from '../scripts/folders.mjs'
import { endProgram, launch } from '../scripts/programs.mjs'
import { buildPage } from './support/buildPage.ts'
import { inTurns, median, report } from './support/compare.ts'
import { slowConnection } from './support/slowConnection.ts'
import { PASSWORD } from './support/startServer.ts'

/**
 * How long a signed-in teacher whose browser has stored nothing waits for the home page's heading, which the school has
 * drawn, and for the application's own, beside a bare page that loads the same libraries and makes the same requests; how
 * much longer in another language than English; and the same over a wireless network, where every trip to the school
 * takes its time.
 */

const ROUNDS = 15
const TRIP = 100
const MOST_TRIPS = 3
/** Of the application itself. */
const OWN_HEADING = '#root main h1'

const folder = mkdtempSync(join(tmpdir(), 'web-start-'))
cpSync(join(buildFolder, 'plugins/orvanta'), folder, { recursive: true })
await buildPage('bare-page', join(folder, 'bare'))
const school = await start({ webFolder: folder })
await seedDemoSchool({ ...school, password: PASSWORD })
const clock = createServer()
const clockPort = await listen(clock)
const far = slowConnection(school.url, TRIP)
const farUrl = `http://localhost:${await listen(far)}`
try {
  const trips = groupByTime(await listRequests(farUrl))
  const groups = trips
    .map((group) => group.filter(({ url }) => url.startsWith('/fundara/')))
    .filter((group) => group.length > 0)
  // A watched browser spends much of the start on watching, so the pages tell their time by themselves.
  const tell = `<script>(${tellWhenShown})(${clockPort})</script>`
  addToHead('index.html', tell)
  addToHead('bare/index.html', `${tell}<script>groups = ${JSON.stringify(groups)}</script>`)
  writeFileSync(join(folder, 'sign-in.html'), `<script>(${signIn})('${PASSWORD}')</script>`)

  const sides = {
    drawn: () => measure('index.html', 'main h1'),
    ours: () => measure('index.html'),
    bare: () => measure('bare/index.html'),
    german: () => measure('index.html?lang=de'),
    farOurs: () => measure('index.html', OWN_HEADING, farUrl),
    farBare: () => measure('bare/index.html', OWN_HEADING, farUrl),
  }
  // The first round warms the server.
  await inTurns(1, sides)
  const times = await inTurns(ROUNDS, sides)
  // The bare page makes and draws nothing but its heading, and ours a header, a banner and five tiles as well.
  report('The heading of the home page', { ours: median(times.drawn), bare: median(times.bare) }, 1.8)
  report('The home page itself', { ours: median(times.ours), bare: median(times.bare) }, 2.6)
  report('In German, beside English', { ours: median(times.german), bare: median(times.ours) }, 1.25)
  report(`With ${TRIP} ms for each trip`, { ours: median(times.farOurs), bare: median(times.farBare) }, 1.6)
  console.log(`Trips to the school until the heading stands: ${trips.length}, at most ${MOST_TRIPS}`)
  if (trips.length > MOST_TRIPS) process.exitCode = 1
} finally {
  clock.close()
  far.close()
  await school.close()
  await rm(folder, { recursive: true, force: true, maxRetries: 10 })
}

/** What a page asks the school for until its heading stands. */
async function listRequests(address: string): Promise<Request[]> {
  const browser = await chromium.launch({ executablePath: findBrowser() })
  const page = await browser.newPage()
  await page.request.post(`${address}/fundara/login/submit`, { data: { userId: 'teacher', password: PASSWORD } })
  const requests: Request[] = []
  page.on('requestfinished', (request) => requests.push(request))
  await page.addInitScript((heading) => {
    const watch = new MutationObserver(() => {
      if (!document.querySelector(heading)) return
      watch.disconnect()
      document.documentElement.dataset.headingStoodAt = String(performance.timeOrigin + performance.now())
    })
    watch.observe(document, { childList: true, subtree: true })
  }, OWN_HEADING)
  await page.goto(`${address}/orvanta/`)
  await page.locator(OWN_HEADING).waitFor()
  const stoodAt = Number(await page.locator('html').getAttribute('data-heading-stood-at'))
  await browser.close()
  return requests.filter((request) => request.timing().startTime + request.timing().responseEnd < stoodAt)
}

/** A request that began after another's answer may have needed it. */
function groupByTime(requests: Request[]) {
  const groups: { url: string; method: string; body?: string }[][] = []
  let answered = 0
  for (const request of requests.toSorted((a, b) => a.timing().startTime - b.timing().startTime)) {
    const { startTime, responseEnd } = request.timing()
    const end = startTime + Math.max(responseEnd, 0)
    if (startTime >= answered) {
      groups.push([])
      answered = end
    }
    answered = Math.min(answered, end)
    const { pathname, search } = new URL(request.url())
    groups.at(-1)?.push({ url: pathname + search, method: request.method(), body: request.postData() ?? undefined })
  }
  return groups
}

function addToHead(name: string, html: string): void {
  const file = join(folder, name)
  writeFileSync(
    file,
    readFileSync(file, 'utf8').replace('<head>', (head) => head + html),
  )
}

/** Runs in the page. Tells the milliseconds from the start of its navigation until the heading named by the window is shown. */
function tellWhenShown(port: number): void {
  // The application may take a drawn heading's place before that was painted.
  const marker = new MutationObserver(() =>
    document.querySelector(window.name)?.setAttribute('elementtiming', 'heading'),
  )
  marker.observe(document, { childList: true, subtree: true })
  new PerformanceObserver((paints) => {
    marker.disconnect()
    navigator.sendBeacon(`http://127.0.0.1:${port}/${paints.getEntries()[0]?.startTime}`)
  }).observe({ type: 'element' })
}

/** Runs in a page of its own, which then gives way to the measured one. */
async function signIn(password: string): Promise<void> {
  const body = JSON.stringify({ userId: 'teacher', password })
  await fetch('/fundara/login/submit', { method: 'POST', headers: { 'Content-Type': 'application/json' }, body })
  // The browser's own start is over by then.
  const [page = '', heading = ''] = location.search.slice(1).split('&heading=')
  window.name = decodeURIComponent(heading)
  setTimeout(() => location.replace(page), 500)
}

async function measure(page: string, heading = OWN_HEADING, address = school.url): Promise<number> {
  const profile = mkdtempSync(join(tmpdir(), 'web-start-profile-'))
  const browser = launch(
    findBrowser() ?? '',
    [
      '--headless=new',
      '--no-sandbox',
      '--no-first-run',
      '--disable-background-networking',
      '--window-size=1280,800',
      `--user-data-dir=${profile}`,
      `${address}/orvanta/sign-in.html?${page}&heading=${encodeURIComponent(heading)}`,
    ],
    { stdio: 'ignore' },
  )
  const [request, response] = await once(clock, 'request')
  response.end()
  await endProgram(browser)
  await rm(profile, { recursive: true, force: true, maxRetries: 10 })
  return Number(request.url.slice(1))
}
