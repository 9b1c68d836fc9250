import axe from 'axe-core'
import type { ConsoleMessage, Page } from 'playwright-core'
import { test } from 'vitest'
import type { Mail } from '#tenant-server/src/mail/outbox.ts'
import type { SignInProvider } from '#tenant-server/src/resources/signInProviders/SignInProvider.ts'
import type { ServerOptions } from '#tenant-server/src/server.ts'
import { atRest } from './atRest.ts'
import { launchBrowser, SCHOOL_HOST } from './launchBrowser.ts'
import { storePicture, wantsPictures } from './pictures.ts'
import { PASSWORD, StorySchool } from './StorySchool.ts'

export { expect } from 'vitest'
export { LEAVE_TIME, PASSWORD } from './StorySchool.ts'

/** Screens that people use, in pixels of the page. */
export const SCREENS = {
  phone: { width: 390, height: 844 },
  tablet: { width: 820, height: 1180 },
  laptop: { width: 1280, height: 800 },
  board: { width: 1920, height: 1080 },
}

type Person = 'teacher' | 'teacher2' | 'admin' | 'publisher' | 'student1' | 'student2' | 'student3'

export interface Visit {
  /** Who is signed in; nobody unless named. */
  as?: Person
  screen?: keyof typeof SCREENS
  /** The page's route, which stands after "#!/" in its address. */
  route?: string
  /** A whole address to open in the place of the school's. */
  address?: string
  /** The screen takes fingers: see `touch.ts`. */
  touch?: boolean
  /** Reaches the school by a name, as a student's phone does: the page is then no secure context. */
  remote?: boolean
  /** That of the browser's clock, in the place of this machine's. */
  timeZone?: string
}

/**
 * A story in a real browser, with a demo school that its file has for itself. It also fails when a page logs an error or
 * when the server complains, for example of a path that it doesn't know; `tolerate` names what belongs to the story.
 * A file that uses a camera, prints or plays sound says `scenario.override('needsFullBrowser', true)`.
 */
export const scenario = test
  .extend('complaints', { scope: 'file' }, (): string[] => [])
  .extend('mails', { scope: 'file' }, (): Mail[] => [])
  .extend('signInProviders', { scope: 'file' }, (): SignInProvider[] => [])
  .extend('moreOptions', { scope: 'file' }, (): ServerOptions => ({}))
  .extend('school', { scope: 'file' }, async ({ complaints, mails, signInProviders, moreOptions }, { onCleanup }) => {
    const school = await StorySchool.open({
      sendMail: (mail) => mails.push(mail),
      signInProviders,
      ...moreOptions,
      write: (text) => complaints.push(`school: ${text}`),
    })
    onCleanup(() => school.close())
    return school
  })
  /** Has a second try find the school as the first one did. */
  .extend('sameStart', { auto: true }, async ({ school, mails, task }) => {
    if (!task.result?.retryCount) return school.keep()
    mails.splice(0)
    await school.bringBack()
  })
  .extend('needsFullBrowser', { scope: 'file' }, (): boolean => false)
  .extend('browser', { scope: 'file' }, async ({ school: _, needsFullBrowser }, { onCleanup }) => {
    const browser = await launchBrowser({ full: needsFullBrowser })
    onCleanup(() => browser.close())
    return browser
  })
  .extend('tolerate', async ({ complaints, onTestFinished }) => {
    // A teacher who logs out at once overtakes the header, which is still joining the class session.
    const tolerated = [
      /refused: event bus: register at :session(\.presenter)?$/m,
      /^school: \S+ account(, \d+ more)?: /,
    ]
    // A fixture whose cleanup fails would fail the second try, too.
    onTestFinished(() => {
      const troubles = complaints.splice(0).filter((text) => !tolerated.some((pattern) => pattern.test(text)))
      if (troubles.length) throw new Error(`Errors that are no part of the story: ${troubles.join('\n')}`)
    })
    return (pattern: RegExp) => void tolerated.push(pattern)
  })
  .extend('signIn', ({ school }) => async (page: Page, person: Person) => {
    const data = { userId: person, password: PASSWORD }
    const answer = await page.request.post(`${school.url}/fundara/login/submit`, { data })
    if (!answer.ok()) throw new Error(`${person} can't sign in: ${await answer.text()}`)
  })
  .extend('visit', async ({ school, browser, complaints, signIn, tolerate: _, task }, { onCleanup }) => {
    const pages: Page[] = []
    onCleanup(async () => {
      for (const [index, page] of pages.entries()) {
        if (task.result?.state === 'fail' && !page.isClosed())
          await keepPicture(page, `failed/${task.name} ${index + 1}`)
        await page.context().close()
      }
    })
    return async ({ as, screen = 'laptop', route, address, touch, remote, timeZone }: Visit = {}) => {
      const context = await browser.newContext({
        viewport: SCREENS[screen],
        locale: 'en-US',
        hasTouch: touch,
        timezoneId: timeZone,
      })
      const page = await context.newPage()
      pages.push(page)
      noteErrors(page, complaints)
      awaitRoutes(page)
      awaitSizes(page)
      if (as) await signIn(page, as)
      if (remote)
        await context.addCookies((await context.cookies()).map((cookie) => ({ ...cookie, domain: SCHOOL_HOST })))
      const origin = remote ? school.remoteUrl : school.url
      await page.goto(address ?? `${origin}/orvanta/${route === undefined ? '' : `#!/${route}`}`)
      return page
    }
  })

export function noteErrors(page: Page, complaints: string[]): void {
  page.on('pageerror', (error) => complaints.push(`page: ${error.stack}`))
  page.on('console', (message) => {
    if (message.type() === 'error' && !isRefusal(message) && !isMissingBoard(message))
      complaints.push(`console: ${message.text()} ${message.location().url}`)
  })
}

/**
 * The browser confirms a route before a busy page has heard of it, so that the next request would slip past now and then.
 * What the page is asked afterwards, it answers after that.
 */
function awaitRoutes(page: Page): void {
  const { route } = page
  page.route = async (...given) => {
    const added = await route.apply(page, given)
    await page.evaluate(() => undefined)
    return added
  }
}

/** A page hears of its new size with the next frame and has drawn for it by the one after, so a story goes on only then. */
function awaitSizes(page: Page): void {
  const { setViewportSize } = page
  page.setViewportSize = async (size) => {
    await setViewportSize.call(page, size)
    await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn))))
  }
}

/** The browser logs every refused request as an error, yet refusals are part of how pages and school talk. */
function isRefusal(message: ConsoleMessage): boolean {
  return /status of 4(00|01|03|09)/.test(message.text()) && message.location().url.includes('/fundara/')
}

/** Pages of signed-in users look for a board's driver on their computer. */
function isMissingBoard(message: ConsoleMessage): boolean {
  return /localhost:9082/.test(message.text() + message.location().url) && message.text().includes('CONNECTION_REFUSED')
}

/** Waits until the page has come to rest, and keeps a picture of it where pictures are wanted. */
export async function takePicture(page: Page, name: string): Promise<void> {
  await atRest(page)
  if (wantsPictures) await keepPicture(page, name)
}

export async function keepPicture(page: Page, name: string): Promise<void> {
  await storePicture(name, await page.screenshot())
}

/** What keeps people with a disability from using the page as it stands, a line for each barrier. */
export async function findBarriers(page: Page): Promise<string[]> {
  await atRest(page)
  await page.evaluate(axe.source)
  const { violations } = await page.evaluate(() =>
    (window as unknown as { axe: typeof axe }).axe.run({
      runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
      resultTypes: ['violations'],
    }),
  )
  return violations.flatMap(({ help, nodes }) => nodes.map((node) => `${help}: ${node.html}`))
}
