import { join } from 'node:path'
import axe from 'axe-core'
import { type ConsoleMessage, chromium, type Page } from 'playwright-core'
import { test } from 'vitest'
import type { Mail } from '#tenant-server/src/mail/outbox.ts'
import type { SignInProvider } from '#tenant-server/src/resources/signInProviders/SignInProvider.ts'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import { findBrowser } from '../scripts/find-browser.mjs'
import { buildFolder, root } from '../scripts/folders.mjs'
import { atRest } from './atRest.ts'

export { expect } from 'vitest'

/** Screens that people use, in pixels of the page. */
const SCREENS = {
  phone: { width: 390, height: 844 },
  tablet: { width: 820, height: 1180 },
  laptop: { width: 1280, height: 800 },
  board: { width: 1920, height: 1080 },
}

/** Of everybody in the demo school. */
export const PASSWORD = 'marble42'

/** For so long the school keeps the place of who has lost the connection; a busy machine needs seconds for a reload. */
export const LEAVE_TIME = 12_000

type Person = 'teacher' | 'teacher2' | 'admin' | 'student1' | 'student2' | 'student3'

interface Visit {
  /** Who is signed in; nobody unless named. */
  as?: Person
  screen?: keyof typeof SCREENS
  /** The page's route, which stands after "#!/" in its address. */
  route?: string
}

/**
 * A story in a real browser, with a demo school that its file has for itself. It also fails when a page logs an error or
 * when the server complains, for example of a path that it doesn't know; `tolerate` names what belongs to the story.
 */
export const scenario = test
  .extend('complaints', { scope: 'file' }, (): string[] => [])
  .extend('mails', { scope: 'file' }, (): Mail[] => [])
  .extend('signInProviders', { scope: 'file' }, (): SignInProvider[] => [])
  .extend('school', { scope: 'file' }, async ({ complaints, mails, signInProviders }, { onCleanup }) => {
    const school = await start({
      webFolder: join(buildFolder, 'plugins/orvanta'),
      passwordCost: 4,
      developmentControls: true,
      leaveTime: LEAVE_TIME,
      sendMail: (mail) => mails.push(mail),
      signInProviders,
      write: (text) => complaints.push(`school: ${text}`),
    })
    onCleanup(school.close)
    await seedDemoSchool({ db: school.db, password: PASSWORD, passwordCost: 4 })
    return school
  })
  .extend('browser', { scope: 'file' }, async ({ school: _ }, { onCleanup }) => {
    const browser = await chromium.launch({
      executablePath: findBrowser(),
      // Shows a moving test picture; pages still need the permission.
      args: ['--use-fake-device-for-media-stream'],
    })
    onCleanup(() => browser.close())
    return browser
  })
  .extend('tolerate', async ({ complaints }, { onCleanup }) => {
    const tolerated: RegExp[] = []
    onCleanup(() => {
      const troubles = complaints.splice(0).filter((text) => !tolerated.some((pattern) => pattern.test(text)))
      if (troubles.length) throw new Error(`Errors that are no part of the story:\n${troubles.join('\n')}`)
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
        if (task.result?.state === 'fail') await keepPicture(page, `failed/${task.name} ${index + 1}`)
        await page.context().close()
      }
    })
    return async ({ as, screen = 'laptop', route }: Visit = {}) => {
      const context = await browser.newContext({ viewport: SCREENS[screen], locale: 'en-US' })
      const page = await context.newPage()
      pages.push(page)
      page.on('pageerror', (error) => complaints.push(`page: ${error.stack}`))
      page.on('console', (message) => {
        if (message.type() === 'error' && !isRefusal(message) && !isMissingBoard(message))
          complaints.push(`console: ${message.text()} ${message.location().url}`)
      })
      if (as) await signIn(page, as)
      await page.goto(`${school.url}/orvanta/${route === undefined ? '' : `#!/${route}`}`)
      return page
    }
  })

/** The browser logs every refused request as an error, yet refusals are part of how pages and school talk. */
function isRefusal(message: ConsoleMessage): boolean {
  return /status of 4(00|01|03|09)/.test(message.text()) && message.location().url.includes('/fundara/')
}

/** Pages of signed-in users look for a board's driver on their computer. */
function isMissingBoard(message: ConsoleMessage): boolean {
  return /localhost:9082/.test(message.text() + message.location().url) && message.text().includes('CONNECTION_REFUSED')
}

/** Keeps a picture of the page as `screenshots/NAME.png`, once it has come to rest. */
export async function takePicture(page: Page, name: string): Promise<void> {
  await atRest(page)
  await keepPicture(page, name)
}

async function keepPicture(page: Page, name: string): Promise<void> {
  await page.screenshot({ path: join(root, 'screenshots', `${name.replace(/[^\w/ -]/g, '')}.png`) })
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
