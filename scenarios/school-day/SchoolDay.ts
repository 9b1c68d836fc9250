import type { Browser, Page } from 'playwright-core'
import { temporaryFolder } from '#tenant-server/src/testServer.ts'
import { findMorning } from '../support/findMorning.ts'
import { keepPicture, noteErrors, SCREENS } from '../support/harness.ts'
import { SCHOOL_HOST } from '../support/launchBrowser.ts'
import { runSchool } from '../support/runSchool.ts'
import { acceptTerms, signInAs } from '../support/setupPage.ts'

export const PASSWORD = 'hilltop77'
export const CLASS = 'Nature 4'
export const LESSON = 'Life in the pond'
export const STUDENTS = ['Ada Berg', 'Bruno Chen', 'Carla Diaz', 'Dev Evans', 'Edda Fox']

/** Many pages are open at once, and the machine has other stories to play. */
export const PATIENT = { timeout: 90_000 }

/** A page may still be joining a session that has just ended. */
const OVERTAKEN = /^refused.*: event bus: register at :session/
/** Who has a new password is in the log, too. */
const NOTED = /^\S+ account: /

export const loginOf = (name: string) => name.split(' ')[0]!.toLowerCase()

/** A school that begins empty, as a program of its own, and the screens at which people use it. */
export class SchoolDay {
  url = ''
  private server!: Awaited<ReturnType<typeof runSchool>>
  private readonly folder = temporaryFolder()
  private readonly timezoneId = findMorning()
  private readonly errors: string[] = []
  private readonly browser: Browser

  constructor(browser: Browser) {
    this.browser = browser
  }

  /** Answers with the link for the first administrator. */
  async begin(name: string): Promise<string> {
    this.server = await runSchool(this.folder, '--school', name)
    this.url = this.server.url!
    return this.server.link!
  }

  async restart(whileDown: () => Promise<unknown>): Promise<void> {
    await this.server.stop()
    this.errors.push(...this.server.takeComplaints())
    await whileDown()
    this.server = await runSchool(this.folder, '--port', new URL(this.url).port)
  }

  /** As other devices reach it. */
  get remoteUrl(): string {
    return this.url.replace('localhost', SCHOOL_HOST)
  }

  /** What the server and the pages have logged as wrong since this was last asked. */
  takeComplaints(): string[] {
    const logged = [...this.errors.splice(0), ...this.server.takeComplaints()]
    return logged.filter((text) => !OVERTAKEN.test(text) && !NOTED.test(text))
  }

  get pages(): Page[] {
    return this.browser.contexts().flatMap((context) => context.pages())
  }

  async open(address: string, screen: keyof typeof SCREENS = 'laptop'): Promise<Page> {
    const device = { viewport: SCREENS[screen], hasTouch: screen === 'phone' }
    const page = await this.browser.newPage({ ...device, locale: 'en-US', timezoneId: this.timezoneId })
    page.setDefaultTimeout(PATIENT.timeout)
    noteErrors(page, this.errors)
    await page.goto(address)
    return page
  }

  /** Somebody's first sign-in at a laptop. */
  async arrive(login: string): Promise<Page> {
    const page = await this.open(this.url)
    await goTo(page, 'Sign in')
    await signInAs(page, login, PASSWORD)
    await acceptTerms(page)
    return page
  }

  async keepPictures(name: string): Promise<void> {
    for (const [index, page] of this.pages.entries()) await keepPicture(page, `${name} ${index + 1}`)
  }
}

/** By the links at the top of most pages. */
export function goTo(page: Page, name: string): Promise<void> {
  return page.getByRole('banner').getByRole('link', { name, exact: true }).click()
}
